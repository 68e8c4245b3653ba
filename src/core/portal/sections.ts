import { asJsonMap, type JsonMap } from '@/core/json'

interface PortalSection {
  readonly title: string
  readonly emptyText: string
  /** Where the drawer leads. */
  readonly location: string
  /** The way to its records in the bundle's data. */
  readonly records: readonly string[]
}

/** What the school records about a student, in the order of the drawer. */
export const BagianPortal = {
  pribadi: { title: 'Data Pribadi', emptyText: '', location: '/info-anak', records: [] },
  kesehatan: {
    title: 'Riwayat Kesehatan',
    emptyText: 'Belum ada riwayat sakit.',
    location: '/riwayat_sakit',
    records: ['kesehatan'],
  },
  haid: {
    title: 'Riwayat Haid',
    emptyText: 'Belum ada riwayat haid.',
    location: '/portal-santri?bagian=haid',
    records: ['haid'],
  },
  izinKeluar: {
    title: 'Izin Keluar',
    emptyText: 'Belum ada riwayat izin keluar.',
    location: '/riwayat_izin_keluar',
    records: ['izinKeluar'],
  },
  izinPulang: {
    title: 'Izin Pulang',
    emptyText: 'Belum ada riwayat izin pulang.',
    location: '/riwayat_izin',
    records: ['izinPulang'],
  },
  tugas: {
    title: 'Keluar Bertugas',
    emptyText: 'Belum ada catatan tugas.',
    location: '/riwayat_tugas',
    records: ['tugas'],
  },
  prestasi: {
    title: 'Prestasi Murid',
    emptyText: 'Belum ada catatan prestasi.',
    location: '/riwayat_prestasi',
    records: ['prestasi'],
  },
  absensi: {
    title: 'Absensi Kegiatan',
    emptyText: 'Belum ada riwayat absensi.',
    location: '/portal-santri?bagian=absensi',
    records: ['absensi', 'logs'],
  },
  tabungan: {
    title: 'Tabungan',
    emptyText: 'Belum ada transaksi tabungan.',
    location: '/tabungan',
    records: ['tabungan', 'mutasi'],
  },
  tagihan: {
    title: 'Tagihan Murid',
    emptyText: 'Belum ada tagihan.',
    location: '/pembayaran',
    records: ['tagihan', 'daftar'],
  },
  beasiswa: {
    title: 'Beasiswa',
    emptyText: 'Santri menggunakan tarif reguler.',
    location: '/portal-santri?bagian=beasiswa',
    records: ['beasiswa'],
  },
  pelanggaran: {
    title: 'Riwayat Pelanggaran',
    emptyText: 'Catatan kedisiplinan bersih.',
    location: '/riwayat_pelanggaran',
    records: ['pelanggaran', 'logs'],
  },
} as const satisfies Record<string, PortalSection>

export type BagianPortal = keyof typeof BagianPortal

/** None when the section has no list. What is no object in a list still counts, as an empty one. */
export function portalSectionRecords(section: BagianPortal, data: JsonMap | null = {}): JsonMap[] | null {
  const path: readonly string[] = BagianPortal[section].records
  if (path.length === 0) return null
  const found = path.reduce<unknown>((value, key) => asJsonMap(value)[key], data)
  return Array.isArray(found) ? found.map(asJsonMap) : null
}

/** Names the evidence photo of one record. */
export interface EvidenceRef {
  readonly type: 'violation' | 'prestasi'
  readonly id: string
}
