/** The warning before something closes the open pages. */
export const entriesGetLost =
  'Halaman yang sedang terbuka akan ditutup. Isian yang belum disimpan di sana akan hilang.'
