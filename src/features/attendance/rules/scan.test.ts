import { expect, test } from 'vitest'
import { KegiatanAbsensiModel, SantriModel } from '@/core/database'
import { applyPrayerSessionAnswer, attendanceStatusFor, decideScan, isAnotherDay, type Scan } from '.'

const at = (clock: string) => new Date(`2026-03-05T${clock}+07:00`)

const subuh = KegiatanAbsensiModel.create({
  serverId: 'K1',
  namaKegiatan: 'Subuh',
  kategori: 'UBUDIYAH',
  jamMulai: '04:30',
  jamSelesai: '05:30',
  batasTerlambat: 15,
  updatedAt: new Date(0),
})
const fauzan = SantriModel.create({
  serverId: 'S1',
  noInduk: '240001',
  nama: 'Ahmad Fauzan',
  kelas: '7A',
  kamar: 'A1',
  status: 'aktif',
  jenisKelamin: 'Laki-laki',
})

const decide = (scan: Partial<Scan>) =>
  decideScan({
    santri: fauzan,
    kegiatan: subuh,
    attended: new Set(),
    prayerSession: null,
    now: at('05:00'),
    ...scan,
  })

test.each([
  ['04:14:59', { status: 'Belum Dibuka', opensAt: '04:15' }],
  ['04:15:00', { status: 'Hadir' }],
  ['05:30:59', { status: 'Hadir' }],
  ['05:31:00', { status: 'Terlambat' }],
  ['05:45:59', { status: 'Terlambat' }],
  ['05:46:00', { status: 'Waktu Habis' }],
])('a card at %s', (clock, decision) => {
  expect(decide({ now: at(clock) })).toEqual(decision)
  const withPoints = { ...subuh, jamMulai: '04.30', jamSelesai: '05.30.00' }
  expect(decide({ now: at(clock), kegiatan: withPoints })).toEqual(decision)
})

test('the answer depends first on an unknown card, then on an earlier scan, then on the window', () => {
  const attended = new Set(['S1'])
  expect(decide({ santri: null, attended, now: at('03:00') }).status).toBe('Error')
  for (const clock of ['03:00', '05:00', '09:00']) {
    expect(decide({ attended, now: at(clock) }).status).toBe('Sudah Absen')
  }
})

test('without a tolerance nobody is late, and an unreadable time counts as midnight', () => {
  const strict = { ...subuh, batasTerlambat: 0 }
  expect(decide({ kegiatan: strict, now: at('05:30') }).status).toBe('Hadir')
  expect(decide({ kegiatan: strict, now: at('05:31') }).status).toBe('Waktu Habis')
  expect(decide({ kegiatan: { ...strict, jamMulai: 'x' }, now: at('00:00') }).status).toBe('Hadir')
})

test.each([
  ['Laki-laki', '04:35:00', 'Hadir'],
  ['Laki-laki', '04:35:01', 'Terlambat'],
  ['Perempuan', '05:40:00', 'Hadir'],
  [null, '05:40:00', 'Hadir'],
])('once the boys pray, %s at %s is %s', (jenisKelamin, clock, status) => {
  const session = applyPrayerSessionAnswer(null, {
    sesiDitutup: true,
    golongan: [{ gender: 'PUTRA', waktu: '04:35:00' }, { gender: 'PUTRI' }],
  })
  expect(attendanceStatusFor({ ...subuh, isShalat: true }, jenisKelamin, session, at(clock))).toBe(status)
  expect(attendanceStatusFor({ ...subuh, isShalat: true }, jenisKelamin, null, at(clock))).toBe('Hadir')
})

test('a student whose group is unknown is judged by the only group there is', () => {
  const session = applyPrayerSessionAnswer(null, { golongan: [{ gender: 'PUTRI', waktu: '04:35:00' }] })
  const prayer = { ...subuh, isShalat: true }
  expect(attendanceStatusFor(prayer, null, session, at('04:36'))).toBe('Terlambat')
  expect(attendanceStatusFor(prayer, 'Laki-laki', session, at('04:36'))).toBe('Hadir')
})

test('the day changes at midnight of the school', () => {
  expect(isAnotherDay(at('07:05'), at('23:59'))).toBe(false)
  expect(isAnotherDay(at('23:59'), new Date('2026-03-06T00:00+07:00'))).toBe(true)
})
