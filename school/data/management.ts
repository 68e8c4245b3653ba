/** The management staff, by category; whoever has no number can't be written to. */
const staff: Readonly<Record<string, readonly [name: string, position: string, hasPhone?: false][]>> = {
  'Pengurus Harian': [
    ['K.H. Mahfudz Siddiq', 'Ketua Yayasan'],
    ['Hasan Basri', 'Ketua Pengurus'],
    ['Nurul Hidayah', 'Sekretaris'],
    ['Siti Maryam', 'Bendahara'],
    ['Abdul Karim', 'Wakil Ketua', false],
  ],
  Keamanan: [
    ['Slamet Riyadi', 'Koordinator Satpam'],
    ['Joko Susilo', 'Satpam'],
    ['Imam Ghozali', 'Ketertiban Putra'],
    ['Umi Kulsum', 'Ketertiban Putri'],
    ['Bagus Prakoso', 'Satpam Malam'],
  ],
  Kesehatan: [
    ['dr. Ratna Dewi', 'Dokter Poskestren'],
    ['Lilis Suryani', 'Perawat'],
    ['Agung Wibowo', 'Ambulans'],
  ],
  Asrama: [
    ['Fathur Rahman', 'Asrama Al-Fatih'],
    ['Zaki Mubarak', 'Asrama Al-Ghazali'],
    ['Laila Nur Azizah', 'Asrama Khadijah'],
    ['Rahmawati', 'Asrama Aisyah'],
    ['Yusuf Hamdani', 'Kebersihan'],
  ],
  Pendidikan: [
    ['Ust. Zainal Arifin', 'Kepala Madrasah'],
    ['Ust. Anwar Musaddad', 'Ubudiyah'],
    ['Ustz. Halimah', 'Tahfidz Putri'],
    ['Ust. Ridwan', 'Tahfidz Putra'],
    ['Dewi Sartika', 'Perpustakaan'],
  ],
}

export const management = Object.entries(staff)
  .flatMap(([kategori, members]) =>
    members.map(([name, jabatan, hasPhone = true]) => ({ name, jabatan, kategori, has_phone: hasPhone })),
  )
  .map((member, index) => ({ id: index + 1, ...member }))
