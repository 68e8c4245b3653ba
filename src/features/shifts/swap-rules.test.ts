import { expect, test } from 'vitest'
import type { SwapOption, UpcomingSchedule } from './records'
import { checkSwapConflict, compareShiftWindows, swapRefusal } from './swap-rules'

/** "05 22:00-06:00" is the night from the fifth of March. */
function shift(text: string) {
  const [day, times = ''] = text.split(' ')
  const [startTime = '', endTime = ''] = times.split('-')
  return { date: `2024-03-${day}`, shiftName: 'Shift', startTime, endTime }
}
const own = (id: string, text: string, isPending = false): UpcomingSchedule => ({
  ...shift(text),
  id,
  isPending,
})
const option = (scheduleId: string, text: string, isPending = false): SwapOption => ({
  ...shift(text),
  scheduleId,
  userId: 'joko',
  userName: 'Joko',
  isPending,
})

test.each([
  ['05 08:00-16:00', '05 12:00-20:00', 'OVERLAP'],
  ['05 22:00-06:00', '05 07:00-15:00', { rest: '7.0' }],
  ['05 22:00-06:00', '06 06:00-14:00', { rest: '0.0' }],
  ['05 06:00-14:00', '05 22:00-06:00', null],
  ['05 06:00:00-14:01:00', '05 22:00-06:00', { rest: '8.0' }],
  ['05 07:00-07:00', '06 06:00-14:00', 'OVERLAP'],
  ['31 22:00-06:00', '31 pagi-14:00', null],
])('one guard with %s and %s: %j', (one, other, clash) => {
  expect(compareShiftWindows(shift(one), shift(other))).toEqual(clash)
  expect(compareShiftWindows(shift(other), shift(one))).toEqual(clash)
})

test.each<[string, SwapOption, UpcomingSchedule | undefined, string | undefined]>([
  ['free on both sides', option('x', '07 06:00-14:00'), own('a', '05 06:00-14:00'), undefined],
  ['asked for by somebody else', option('x', '07 06:00-14:00', true), undefined, '[SEDANG DIAJUKAN]'],
  ['on another own shift', option('x', '06 12:00-20:00'), undefined, '[BENTROK]'],
  ['right before another own shift', option('x', '05 22:00-06:00'), undefined, '[ESTAFET - 0.0 JAM]'],
  ['on the shift that is given for it', option('x', '05 08:00-16:00'), own('a', '05 06:00-14:00'), undefined],
  [
    'for one that is promised already',
    option('x', '07 06:00-14:00'),
    own('a', '05 06:00-14:00', true),
    '[JADWAL TERKUNCI]',
  ],
  [
    'for one on which the colleague works',
    option('x', '07 06:00-14:00'),
    own('c', '09 10:00-18:00'),
    '[BENTROK REKAN]',
  ],
  [
    'for one that leaves the colleague no rest',
    option('x', '07 06:00-14:00'),
    own('c', '09 22:00-06:00'),
    '[ESTAFET REKAN]',
  ],
])('a colleague’s shift %s', (_, wanted, given, tag) => {
  const upcomingSchedules = [own('a', '05 06:00-14:00'), own('b', '06 06:00-14:00')]
  const swapOptions = [wanted, option('y', '09 14:00-22:00')]
  expect(checkSwapConflict(wanted, given, { upcomingSchedules, swapOptions })?.tag).toBe(tag)
})

test('the form first tells what is missing, then that the own shift is in another swap, then what clashes', () => {
  const locked = own('a', '05 06:00-14:00', true)
  const free = { ...locked, isPending: false }
  const lists = { upcomingSchedules: [free, own('b', '06 06:00-14:00')], swapOptions: [] }
  const clashing = option('x', '06 08:00-16:00')
  const reasons = [
    { own: free, option: clashing, reason: ' ' },
    { own: locked, option: clashing, reason: 'Sakit' },
    { own: free, option: clashing, reason: 'Sakit' },
    { own: free, option: option('x', '05 08:00-16:00'), reason: 'Sakit' },
  ].map(wish => swapRefusal(wish, lists))
  expect(reasons).toEqual([
    'Lengkapi formulir pertukaran shift.',
    'Jadwal Anda sedang dalam proses pengajuan tukar lain.',
    'Jadwal rekan ini bentrok langsung dengan jadwal shift Anda pada Rabu, 06 Mar 2024 (Shift).',
    null,
  ])
})
