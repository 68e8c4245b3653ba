import { expect, test } from 'vitest'
import { notificationAgeLabel } from './age-label'

const now = new Date('2026-08-20T18:30:00Z')

test.each([
  ['2026-08-20T19:00:00Z', 'Baru saja'],
  ['2026-08-20T18:29:00.001Z', 'Baru saja'],
  ['2026-08-20T17:30:00.001Z', '59 menit yang lalu'],
  ['2026-08-20T17:30:00Z', '1 jam yang lalu'],
  ['2026-08-19T18:30:00Z', '1 hari yang lalu'],
  ['2026-08-13T18:30:00.001Z', '6 hari yang lalu'],
  ['2026-08-13T18:30:00Z', '14 Agu 2026, 01:30'],
])('%s reads "%s"', (sentAt, label) => {
  expect(notificationAgeLabel(new Date(sentAt), now)).toBe(label)
})
