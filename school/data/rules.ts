/** The school's code of conduct. */
export const violationRules = (
  [
    ['Terlambat mengikuti kegiatan', 5, 'Membersihkan halaman masjid', 'Ringan'],
    ['Tidak mengikuti shalat berjamaah', 10, 'Membaca Al-Qur’an satu juz', 'Ringan'],
    ['Berpakaian tidak sesuai aturan', 5, 'Teguran dan mengganti pakaian', 'Ringan'],
    ['Keluar pondok tanpa izin', 25, 'Dipanggil pengurus dan tidak boleh keluar dua minggu', 'Sedang'],
    ['Membawa telepon genggam', 30, 'Telepon disita sampai akhir semester', 'Sedang'],
    ['Merokok', 50, 'Pemanggilan wali santri', 'Berat'],
    ['Berkelahi', 75, 'Pemanggilan wali santri dan skors', 'Berat'],
  ] as const
).map(([ruleName, points, sanctionDesc, categoryId], index) => ({
  id: `aturan-${index + 1}`,
  ruleName,
  points,
  sanctionDesc,
  categoryId,
}))
