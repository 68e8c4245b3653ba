import { expect, test } from 'vitest'
import type { JsonMap } from '@/core/json'
import { buildPortalSectionContent, type ListedSection } from './content'
import type { PortalRow } from './rows'

const valuesOf = (rows: readonly PortalRow[] = []) =>
  Object.fromEntries(rows.map(({ label, value }) => [label, value]))

/** The first entry of a section as one object: its title, its status and the rows by their labels. */
function firstOf(section: ListedSection, data: JsonMap) {
  const { title, status, rows, evidence } = buildPortalSectionContent(section, data).entries[0] ?? {}
  return { title, status, evidence, ...valuesOf(rows) }
}

test.each([
  [{ status: 'waived' }, 'Bebas Biaya (Beasiswa)'],
  [{ status: 'belum', final_amount: 0 }, 'Bebas Biaya (Beasiswa)'],
  [{ status: 'belum', final_amount: 'Rp 0', remaining_amount: 5 }, 'Bebas Biaya (Beasiswa)'],
  [{ final_amount: 150_000, remaining_amount: '0' }, 'Lunas'],
  [{ status: 'LUNAS', remaining_amount: 10 }, 'Lunas'],
  [{ final_amount: '1.500.000', remaining_amount: '1.500.000' }, 'Belum Lunas'],
  [{}, 'Belum Lunas'],
  [{ final_amount: null, remaining_amount: '' }, 'Belum Lunas'],
])('the bill %j is "%s"', (bill, status) => {
  expect(firstOf('tagihan', { tagihan: { daftar: [bill] } }).status).toBe(status)
})

test('a discount belongs to the normal tariff, and payments follow the bills', () => {
  const bill = { final_amount: '150.000', scholarship_amount: 50_000, billing_month: 3 }
  const data = { tagihan: { daftar: [bill, {}], pembayaran: [{ total_payment: '200.000' }] } }
  expect(firstOf('tagihan', data)).toMatchObject({
    'Bulan ke': '3',
    'Tarif Normal': 'Rp 200.000',
    'Potongan Beasiswa': '- Rp 50.000',
  })
  const titles = buildPortalSectionContent('tagihan', data).entries.map(({ title }) => title)
  expect(titles).toEqual(['-', '-', 'Pembayaran Rp 200.000'])
})

test.each([
  [{ debit: 15_000, credit: 1 }, '- Rp 15.000'],
  [{ debit: 0, credit: '20.000' }, '+ Rp 20.000'],
  [{}, '+ Rp 0'],
])('the movement %j reads "%s"', (movement, status) => {
  expect(firstOf('tabungan', { tabungan: { mutasi: [movement] } }).status).toBe(status)
})

test.each([
  ['2026-03-01', '2026-03-01', '1 hari'],
  ['2026-03-01T08:00:00', '2026-03-07T20:00:00', '8 hari'],
  ['2026-03-05', '2026-03-01', '1 hari'],
  ['2026-03-01', null, '-'],
])('from %s until %s it lasts "%s"', (tanggal_mulai, tanggal_selesai, lasts) => {
  expect(firstOf('haid', { haid: [{ tanggal_mulai, tanggal_selesai }] })).toMatchObject({ Lama: lasts })
})

test('a violation tells its points, and leaves out what nobody has noted', () => {
  const log = {
    points_snapshot: 5,
    is_repeat: true,
    has_bukti_foto: true,
    id: 7,
    direct_consequence_snapshot: ' ',
  }
  expect(firstOf('pelanggaran', { pelanggaran: { logs: [log] } })).toEqual({
    title: 'Pelanggaran Tata Tertib',
    status: 'Dalam Pembinaan',
    evidence: { type: 'violation', id: '7' },
    Tanggal: '-',
    Tingkat: 'RINGAN',
    Poin: '+5 (Pengulangan)',
    Periode: '-',
    'Dicatat oleh': 'Pengurus/Asatidz',
  })
})

test.each([
  [{ scholarship_type: 'spp', tipe_potongan: 'PERSEN', nominal_potongan: 50 }, 'Diskon 50%', 'Sebagian Pos'],
  [
    { scholarship_type: 'SPP', tipe_potongan: 'Nominal', nominal_potongan: '75.000' },
    'Rp 75.000',
    'Khusus SPP Bulanan',
  ],
  [{ scholarship_type: 'FULL' }, 'Bebas Biaya 100% (Penuh)', 'Semua Pos Biaya'],
])('the scholarship %j', (record, value, scope) => {
  expect(firstOf('beasiswa', { beasiswa: [record] })).toMatchObject({
    'Nilai Potongan': value,
    'Berlaku Untuk': scope,
    'Masa Berlaku': '- s/d Seterusnya',
  })
})

test('the sections tell whether a student is away or ill', () => {
  const kpi = { sedangPulang: true, sedangKeluar: true, sedangSakit: 'true', persentaseKehadiran: '97.5' }
  expect(valuesOf(buildPortalSectionContent('pribadi', { kpi }).summary)).toMatchObject({
    'Saldo Tabungan': 'Rp 0',
    Kehadiran: '97.5%',
    'Kondisi Fisik': 'Sehat Walafiat',
    Keberadaan: 'Izin Pulang',
  })
  expect(firstOf('izinKeluar', { izinKeluar: [{ exit_time: '2026-03-03T02:00:00Z' }] })).toMatchObject({
    status: 'Disetujui',
    Berangkat: '3 Mar 2026, 09:00 WIB',
    'Aktual Kembali': 'Belum Kembali',
  })
  expect(firstOf('kesehatan', { kesehatan: [{ catatan: ' ' }] })).toMatchObject({
    status: 'Ringan',
    Sampai: 'Masih Sakit',
    Catatan: '-',
  })
})

test.each([
  [{}, 'Belum diisi'],
  [{ anak_ke: 2 }, 'Anak ke-2'],
  [{ anak_ke: 2, jumlah_saudara: 3 }, 'Anak ke-2 dari 3 bersaudara'],
])('the birth order of %j is "%s"', (profil, order) => {
  expect(firstOf('pribadi', { profil })).toMatchObject({
    'Urutan Anak': order,
    'Tempat, Tanggal Lahir': '-, -',
    NISN: 'Belum diisi',
  })
})
