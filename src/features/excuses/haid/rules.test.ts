import { expect, test } from 'vitest'
import { formatYmd, WibTime } from '@/core/time'
import { canExtendAfterEnd, haidExtension, haidPeriodOf } from './rules'

const march = (day: number) => new WibTime(2026, 3, day)
const period = (start: string, end: string) => ({ start: `2026-03-${start}`, end: end && `2026-03-${end}` })

test.each([
  ['the day after its end', period('01', '05'), 3, '2026-03-06'],
  ['today when it has ended', period('01', '01'), 3, '2026-03-03'],
  ['no day after the fifteenth', period('01', '15'), 15, '2026-03-15'],
  ['tomorrow when the end is unknown', period('01', ''), 3, '2026-03-04'],
  ['nothing from the sixteenth on', period('01', '15'), 16, null],
])('a period is extended to %s', (_what, { start, end }, today, proposed) => {
  const extension = haidExtension({ start, end }, march(today))
  expect(extension && formatYmd(extension.proposed)).toBe(proposed)
  if (extension) expect(formatYmd(extension.limit)).toBe('2026-03-15')
})

test('an ended excuse can be extended for two days', () => {
  const offered = [5, 6, 7, 8].filter(today => canExtendAfterEnd({ end: '2026-03-05' }, march(today)))
  expect(offered).toEqual([6, 7])
  expect(canExtendAfterEnd({ end: '' }, march(6))).toBe(false)
})

test.each([
  [period('01', '05'), '01 Mar 2026 s/d 05 Mar 2026'],
  [period('01', ''), '01 Mar 2026 s/d -'],
  [period('02', '01'), '02 Mar 2026 (suci hari pertama)'],
])('%o reads %s', (dates, text) => {
  expect(haidPeriodOf(dates)).toBe(text)
})
