import { expect, test } from 'vitest'
import type { ScheduleModel } from '@/core/database'
import { resultOf } from './PatrolPostList'
import { honorLabel, marksOf, nextShifts, shiftDateLabel, shiftsOfToday } from './shifts'

const today = '2026-03-04'

const shift = (date: string, values: Partial<ScheduleModel> = {}): ScheduleModel => ({
  serverId: date,
  date,
  userId: 'budi',
  shiftId: 'malam',
  shiftName: 'Malam',
  guardIndex: 1,
  startTime: '22:00',
  endTime: '06:00',
  status: 'menunggu',
  assignmentType: 'NORMAL',
  replacedUserId: null,
  ...values,
})
const lastNight = shift('2026-03-03')
const tonight = shift(today)
const extra = shift(today, { serverId: 'extra' })
const tomorrow = shift('2026-03-05')
const later = shift('2026-03-06')

test.each([
  ['after midnight', lastNight, [tonight, tomorrow], [lastNight, tonight], [lastNight, tonight, tomorrow]],
  ['on a second shift of today', extra, [tonight, extra], [extra, tonight], [tonight, extra]],
  ['without a duty', null, [tomorrow, later], [], [tomorrow]],
])('%s a guard sees these shifts', (_when, activeSchedule, schedules, ofToday, next) => {
  expect(shiftsOfToday({ schedules, activeSchedule }, today)).toEqual(ofToday)
  expect(nextShifts({ schedules, activeSchedule }, today, '2026-03-05')).toEqual(next)
})

test.each([
  ['a night shift of yesterday', lastNight, ['Sedang Berjalan']],
  [
    'one that a guard took over',
    shift('2026-03-03', { assignmentType: 'SWAP' }),
    ['Sedang Berjalan', 'Tukar'],
  ],
  ['a shift of today', tonight, []],
  ['one of tomorrow that was begun on the evening before', tomorrow, ['Besok']],
  ['a replacement', shift(today, { assignmentType: 'REPLACEMENT' }), ['Pengganti']],
  ['an unknown assignment', shift(today, { assignmentType: 'swap' }), []],
  ['a day off', shift(today, { status: 'LIBUR', assignmentType: 'SWAP' }), ['Libur']],
])('%s is marked', (_what, schedule, marks) => {
  const activeSchedule = schedule.date === today ? tonight : schedule
  expect(marksOf(schedule, { activeSchedule }, today)).toEqual(marks)
})

test.each([
  ['sudahScan', 0, 'done'],
  ['sudahScan', 1, 'late'],
  ['terlewat', 0, 'missed'],
  ['belumScan', 0, 'open'],
] as const)('a round that is %s, %i minutes late, is %s', (status, lateMinutes, result) => {
  expect(resultOf({ status, lateMinutes })).toBe(result)
})

test.each([
  ['2025-01-05', 'Min, 5 Jan'],
  ['2026-08-17', 'Sen, 17 Agu'],
  ['2025-13-01', '2025-13-01'],
  ['2025-02-30', '2025-02-30'],
  ['besok', 'besok'],
])('the day %s reads "%s"', (key, label) => {
  expect(shiftDateLabel(key)).toBe(label)
})

test('the pay for a task is rounded to thousands', () => {
  expect([50_000, 2500].map(honor => honorLabel({ honor }))).toEqual(['+Rp50k', '+Rp3k'])
})
