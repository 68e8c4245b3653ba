import { expect, test } from 'vitest'
import { WibTime } from '@/core/time'
import { thisMonthFilter } from '@/ui/monitoring-filter'
import { formatHaidPeriod, matchesHaidFilter, readHaid } from './haid'
import { matchesSakitFilter, readSakit, sakitPeriod, shortSakitPeriod } from './sakit'
import { matchesTugasFilter, readTugas, tugasPeriod } from './tugas'

const now = new Date('2026-04-10T09:00:00+07:00')
const april = thisMonthFilter(new WibTime(2026, 4, 10))
const march = thisMonthFilter(new WibTime(2026, 3, 10))
const days = (tanggal_mulai: unknown, tanggal_selesai?: unknown) => ({ tanggal_mulai, tanggal_selesai })

test.each([
  ['a part of the name', { nama_lengkap: 'RANI' }, { search: 'ani' }, true],
  ['a number', { nis: 240001 }, { search: '0001' }, true],
  ['the note', { catatan: 'Pulang dulu' }, { search: 'pulang' }, true],
  ['the dormitory for a room', { nama_kamar: '3', asrama: 'Khadijah' }, { kamar: 'khadijah' }, true],
  ['another class', { nama_kelas: 'VII A' }, { kelas: 'vii b' }, false],
  ['active', { status_aktif: true }, { status: 'aktif' }, true],
  ['active only as a word', { status_aktif: 'true' }, { status: 'aktif' }, false],
  ['active, wanted: over', { status_aktif: true }, { status: 'selesai' }, false],
  ['over', {}, { status: 'selesai' }, true],
  ['across the turn of the month', days('2026-03-28', '2026-04-03'), {}, true],
  ['over before it', days('2026-03-28', '2026-03-31'), {}, false],
  ['without an end', days('2026-03-28'), {}, false],
  [
    'since last month and still going on',
    { ...days('2026-03-28', '2026-03-31'), status_aktif: true },
    {},
    true,
  ],
  ['asked for then', { ...days('2026-03-28'), status_aktif: true }, march, true],
  ['beginning next month by the clock of the school', days('2026-04-30T17:00:00Z'), {}, false],
  ['an unreadable start', days('kemarin', '2026-01-01'), {}, true],
  ['an unreadable end', days('2026-01-01', 'besok'), {}, true],
])('filter: %s', (_what, row, wanted, passes) => {
  expect(matchesHaidFilter(readHaid(row), { ...april, ...wanted }, now)).toBe(passes)
})

test('a search also finds the texts that only one kind of excuse has', () => {
  const find = (search: string) => ({ ...april, search })
  const sick = readSakit({ keluhan: 'Pusing' })
  expect(matchesSakitFilter(sick, find('pusing'), now)).toBe(true)
  expect(matchesSakitFilter(readSakit({ jenis_sakit: 'Flu', keluhan: 'Pusing' }), find('pusing'), now)).toBe(
    false,
  )
  const duty = readTugas({ jenisTugas: 'Lomba', lokasi: 'Sleman', penanggung_jawab: 'Ust. Zainal' })
  const found = ['lomba', 'sleman', 'zainal', 'bantul'].map(text => matchesTugasFilter(duty, find(text), now))
  expect(found).toEqual([true, true, true, false])
})

test('a duty still runs when its status says so', () => {
  const rows = [
    { status_aktif: true },
    { status_aktif: false, status: 'Sedang Tugas' },
    { status: 'selesai' },
  ]
  const running = { ...april, status: 'sedang tugas' }
  expect(rows.map(row => matchesTugasFilter(readTugas(row), running, now))).toEqual([true, true, false])
})

test.each([
  [days(null), '-'],
  [days('2026-03-05'), '05 Mar 2026'],
  [days('2026-03-05', '2026-03-04'), '05 Mar 2026 (suci hari pertama)'],
  [days('2026-03-28', '2026-04-03'), '28 Mar s/d 03 Apr 2026'],
  [days('kemarin'), 'kemarin'],
])('days of menstruation %#', (row, shown) => {
  expect(formatHaidPeriod(readHaid(row))).toBe(shown)
})

test.each([
  [days('2026-03-05', '2026-03-07'), '05 Mar 2026 s/d 07 Mar 2026', '05 Mar s/d 07 Mar 2026'],
  [days('2026-03-05'), '05 Mar 2026 s/d Masih Sakit', '05 Mar s/d '],
  [days('kemarin'), '- s/d Masih Sakit', ' s/d '],
])('days of an illness %#', (row, whole, short) => {
  const sick = readSakit(row)
  expect([sakitPeriod(sick, 'dd MMM yyyy'), shortSakitPeriod(sick)]).toEqual([whole, short])
})

test.each([' 07:30 ', '07:30:00'])('a duty may take whole days or begin at "%s"', jam_berangkat => {
  const duty = readTugas({
    tanggal_berangkat: '2026-03-05',
    jam_berangkat,
    tanggalKembali: '2026-03-07',
    jam_kembali: 'null',
  })
  expect(tugasPeriod(duty).replaceAll('\u00a0', ' ')).toBe('05 Mar 2026 · 07:30 s/d 07 Mar 2026')
})
