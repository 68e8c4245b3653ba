/** Said before something closes what is open. */
export const entriesGetLost =
  'Halaman yang sedang terbuka akan ditutup. Isian yang belum disimpan di sana akan hilang.'
