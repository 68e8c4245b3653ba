import { expect, test } from 'vitest'
import { currentOrNearestKegiatan, isKegiatanOver } from './rules'

const at = (clock: string) => new Date(`2026-03-03T${clock}:00+07:00`)
const kegiatan = (times: string) => {
  const [jamMulai = '', jamSelesai = ''] = times.split('-')
  return { jamMulai, jamSelesai }
}

test.each([
  ['runs', '07:10', ['05:00-06:00', '07:00-08:00'], '07:00-08:00'],
  ['runs, though another is nearer to its start', '11:59', ['07:00-12:00', '12:00-13:00'], '07:00-12:00'],
  ['runs in its last minute', '06:00', ['05:00-06:00', '06:01-07:00'], '05:00-06:00'],
  ['starts soonest', '12:00', ['05:00-06:00', '13:00-14:00'], '13:00-14:00'],
  ['started last', '09:00', ['04:30-05:30', '15:00-16:00'], '04:30-05:30'],
  ['is the earlier of two equally near', '06:00', ['05:00-05:10', '07:00-08:00'], '05:00-05:10'],
  ['is written with dots', '04:45', ['04.30-05.30', '05:00-06:00'], '04.30-05.30'],
])('preselected is the activity that %s', (_which, now, times, expected) => {
  expect(currentOrNearestKegiatan(times.map(kegiatan), at(now))).toEqual(kegiatan(expected))
})

test('a day without activities preselects none', () => {
  expect(currentOrNearestKegiatan([], at('07:00'))).toBeNull()
})

test.each([
  ['05:30', '05:30', false],
  ['05:30', '05:31', true],
  ['05.30', '05:31', true],
  ['06', '06:00', false],
  ['06', '06:01', true],
  ['siang', '00:01', true],
])('an activity until %s is over at %s: %s', (jamSelesai, now, isOver) => {
  expect(isKegiatanOver({ jamSelesai }, at(now))).toBe(isOver)
})
