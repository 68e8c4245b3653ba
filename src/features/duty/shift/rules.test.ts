import { expect, test } from 'vitest'
import type { ScheduleModel } from '@/core/database'
import { readInstant } from '@/core/time'
import { doubtAboutShift, judgeShiftScan, settledShift } from './rules'

const at = (clock: string, day = '2026-03-03') => readInstant(`${day} ${clock}`) as Date
const day: ScheduleModel = {
  serverId: '1',
  userId: 'budi',
  date: '2026-03-03',
  startTime: '08:00',
  endTime: '16:00',
  shiftId: 'pagi',
  shiftName: 'Pagi',
  guardIndex: 1,
  assignmentType: 'NORMAL',
  replacedUserId: null,
  status: 'menunggu',
}
const night = { ...day, startTime: '22:00', endTime: '06:00' }

test.each([
  [true, day, at('05:00'), 'SHIFT_IN', 'Masuk tepat waktu (Shift: Pagi)'],
  [true, day, at('08:30'), 'SHIFT_IN', 'Masuk tepat waktu (Shift: Pagi)'],
  [true, day, at('08:31'), 'SHIFT_IN_LATE', 'Terlambat 31 menit (Shift: Pagi)'],
  [true, night, at('00:10', '2026-03-04'), 'SHIFT_IN_LATE', 'Terlambat 130 menit (Shift: Pagi)'],
  [true, { ...day, startTime: 'pagi' }, at('15:00'), 'SHIFT_IN', 'Masuk tepat waktu (Shift: Pagi)'],
  [false, day, at('15:45'), 'SHIFT_OUT', 'Pulang tepat waktu (Shift: Pagi)'],
  [false, day, at('15:00'), 'SHIFT_OUT_EARLY', 'Pulang awal 45 menit (Shift: Pagi)'],
  [false, night, at('05:30', '2026-03-04'), 'SHIFT_OUT_EARLY', 'Pulang awal 15 menit (Shift: Pagi)'],
])('a scan (start: %s) of $startTime–$endTime', (isCheckIn, schedule, now, activityType, notes) => {
  expect(judgeShiftScan(isCheckIn, schedule, now)).toMatchObject({ activityType, notes })
})

const since = (checkInTime: Date | null, checkOutTime: Date | null = null) => ({ checkInTime, checkOutTime })

test.each([
  [true, null, null],
  [true, since(at('08:00')), 'Absen MASUK sudah tercatat sebelumnya pada jam 08:00 WIB.'],
  [true, since(at('08:00'), at('16:00')), 'sudah selesai (Pulang: jam 16:00 WIB).'],
  [false, null, 'Anda belum melakukan Absen Masuk untuk shift "Pagi".'],
  [false, since(at('08:00'), at('16:00')), 'Absen PULANG sudah tercatat sebelumnya pada jam 16:00 WIB.'],
  [false, since(at('15:31')), 'Sisa waktu tunggu: 1 menit lagi.'],
  [false, since(at('15:30')), null],
])('at 16:30 (start: %s) with %o', (isCheckIn, attendance, message) => {
  const settled = settledShift(isCheckIn, day, attendance, at('16:30'))
  expect(settled?.message ?? null).toEqual(message && expect.stringContaining(message))
})

test.each([
  ['08:00', '16:00', true, at('13:59')],
  ['08:00', '16:00', false, at('14:00')],
  ['22:00', '06:00', true, at('03:59', '2026-03-04')],
  ['22:00', '06:00', false, at('04:00', '2026-03-04')],
])(
  'who leaves a shift from %s to %s hours too early (%s) is asked first',
  (startTime, endTime, isAsked, now) => {
    const doubt = doubtAboutShift(false, { ...day, startTime, endTime }, since(at('08:00')), now)
    expect(doubt !== null).toBe(isAsked)
  },
)

test.each([
  ['15:00', undefined],
  ['15:50', 'Shift Hampir Berakhir'],
  ['16:01', 'Shift Sudah Berakhir'],
])('who comes at %s for a shift until 16:00 may mean the next one: %s', (clock, title) => {
  expect(doubtAboutShift(true, day, null, at(clock))?.title).toBe(title)
})
