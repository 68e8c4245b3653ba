import { expect, test } from 'vitest'
import { buildSchool } from './school'
import { atWib, dayName, wibDate } from './time'

test('the best-known students are always there, and no two students share a card', () => {
  const { students } = buildSchool({ students: 5000 })
  expect(students.slice(0, 2)).toMatchObject([
    { name: 'Ahmad Fauzan', nis: '240001', card: '1446253060' },
    { name: 'Aisyah Putri', nis: '240002', card: '2864434397' },
  ])
  expect(new Set(students.map(student => student.card)).size).toBe(5000)
  expect(new Set(students.map(student => student.name)).size).toBe(4999)
  expect(students.every(student => /^\d{10}$/.test(student.card))).toBe(true)
})

test.each(['00:30', '05:30', '09:00', '13:59', '22:15'])('at %s activities and shifts are running', clock => {
  const now = atWib('2026-03-04', clock)
  const { activities, duty } = buildSchool({ now, students: 5 })
  const today = activities.filter(activity => activity.hariAktif.includes(dayName(wibDate(now))))
  expect(today.some(({ jamMulai, jamSelesai }) => jamMulai <= clock && clock <= jamSelesai)).toBe(true)
  expect(today.some(({ jamSelesai }) => jamSelesai < clock)).toBe(true)
  expect(today.some(({ jamMulai }) => jamMulai > clock)).toBe(true)

  const onDuty = duty.schedules.filter(({ userId, date, startTime, status }) => {
    const started = now.getTime() - atWib(date, startTime).getTime()
    return userId === 'user-satpam' && status !== 'libur' && started >= 0 && started < 8 * 3_600_000
  })
  expect(onDuty).toHaveLength(1)
})
