import { expect, test } from 'vitest'
import { KegiatanAbsensiModel } from '@/core/database'
import { categoryChoices, checkKegiatanForm, kegiatanBody, kegiatanFormOf, toggleDay } from './form'
import { activeDaysSummary, filterSchedule, noFilter, type ScheduleFilter, scheduleStatus } from './rules'

const kegiatan = (values: Partial<KegiatanAbsensiModel> = {}) =>
  KegiatanAbsensiModel.create({
    serverId: 'K1',
    namaKegiatan: 'Mengaji',
    kategori: 'TAKLIMIYAH',
    jamMulai: '04:30',
    jamSelesai: '05:30',
    batasTerlambat: 15,
    updatedAt: new Date(0),
    ...values,
  })

test('the filters sort by what an activity is and whom it is for', () => {
  const schedule = [
    kegiatan({ namaKegiatan: 'Subuh', kategori: 'Lainnya', isShalat: true }),
    kegiatan({ namaKegiatan: 'Kitab', kategori: 'Taklim malam', peserta: 'PUTRA' }),
    kegiatan({ namaKegiatan: 'Silat', kategori: 'Olahraga', peserta: 'PUTRI', hariAktif: ['Kamis'] }),
    kegiatan({ namaKegiatan: 'Piket', kategori: 'Rutinitas', hariAktif: [] }),
  ]
  const shown = (filter: Partial<ScheduleFilter>) =>
    filterSchedule(schedule, { ...noFilter, ...filter }, 'Selasa').map(each => each.namaKegiatan)
  expect(shown({ categoryFilter: 'HARI_INI' })).toEqual(['Subuh', 'Kitab', 'Piket'])
  expect(shown({ categoryFilter: 'UBUDIYAH' })).toEqual(['Subuh'])
  expect(shown({ categoryFilter: 'TAKLIMIYAH' })).toEqual(['Kitab'])
  expect(shown({ categoryFilter: 'LAINNYA' })).toEqual(['Silat', 'Piket'])
  expect(shown({ dormitoryFilter: 'PUTRA' })).toEqual(['Subuh', 'Kitab', 'Piket'])
  expect(shown({ dormitoryFilter: 'PUTRI', categoryFilter: 'LAINNYA' })).toEqual(['Silat', 'Piket'])
})

test.each([
  ['04:29', 'MENDATANG'],
  ['04:30', 'AKTIF'],
  ['05:30', 'AKTIF'],
  ['05:31', 'SELESAI'],
])('at %s the activity from 04:30 to 05:30 is %s', (clock, status) => {
  const tuesday = new Date(`2026-03-03T${clock}:00+07:00`)
  expect(scheduleStatus(kegiatan(), tuesday)).toBe(status)
  expect(scheduleStatus(kegiatan({ hariAktif: ['Senin'] }), tuesday)).toBe('HARI LAIN')
})

test('a new activity is sent with the defaults', () => {
  const form = { ...kegiatanFormOf(null), namaKegiatan: ' Mengaji Kitab ' }
  expect(checkKegiatanForm(form)).toBeNull()
  expect(kegiatanBody(form)).toEqual({
    namaKegiatan: 'Mengaji Kitab',
    kategori: 'UBUDIYAH',
    jamMulai: '04:30',
    jamSelesai: '05:30',
    batasTerlambat: 15,
    hariAktif: ['Senin', 'Selasa', 'Rabu', 'Kamis', 'Jumat', 'Sabtu', 'Minggu'],
    peserta: 'SEMUA',
    isShalat: false,
    bebasHaid: false,
  })
})

test('an edited activity keeps its own category, and its times become comparable', () => {
  const edited = kegiatan({ kategori: 'Ekstrakurikuler', jamMulai: '9.15', jamSelesai: '10:00:00' })
  expect(categoryChoices(edited)).toContain('Ekstrakurikuler')
  const form = kegiatanFormOf(edited)
  expect(form).toMatchObject({ kategori: 'Ekstrakurikuler', jamMulai: '09:15', jamSelesai: '10:00' })
  expect(checkKegiatanForm(form)).toBeNull()
})

const tooEarly = { whole: 'Jam selesai harus lebih besar dari jam mulai pada hari yang sama.' }
test.each([
  [{ namaKegiatan: ' ' }, { namaKegiatan: 'Nama kegiatan wajib diisi' }],
  [{ batasTerlambat: '' }, { batasTerlambat: 'Minimal 0' }],
  [{ hariAktif: [] }, { whole: 'Pilih minimal 1 hari pelaksanaan kegiatan.' }],
  [{ jamMulai: '05:30' }, tooEarly],
  [{ jamMulai: '23:00', jamSelesai: '01:00' }, tooEarly],
])('%j is refused', (change, problems) => {
  expect(checkKegiatanForm({ ...kegiatanFormOf(kegiatan()), ...change })).toEqual(problems)
})

test('days stay in the order of the week', () => {
  expect(toggleDay(['Rabu', 'Jumat'], 'Senin')).toEqual(['Senin', 'Rabu', 'Jumat'])
  expect(toggleDay(['Senin', 'Rabu'], 'Senin')).toEqual(['Rabu'])
  expect(activeDaysSummary(['Senin', 'Rabu'])).toBe('Sen, Rab')
  expect(activeDaysSummary([])).toBe('Setiap Hari')
})
