import { expect, test } from 'vitest'
import { applyPrayerSessionAnswer, parsePrayerSession } from '.'

const golongan = [
  { gender: 'PUTRA', waktu: null },
  { gender: 'PUTRI', waktu: '05:12:30' },
]
const session = {
  sessionClosed: false,
  startTimeByGroup: new Map([
    ['PUTRA', null],
    ['PUTRI', '05:12:30'],
  ]),
}

test('the server sends the session bare or as "data"', () => {
  for (const answer of [{ golongan }, { data: { golongan } }, { data: null, golongan }]) {
    expect(applyPrayerSessionAnswer(null, answer)).toEqual(session)
  }
})

test('an answer replaces the whole session, and anything else leaves it as it is', () => {
  expect(applyPrayerSessionAnswer(session, {})).toEqual({ sessionClosed: false, startTimeByGroup: new Map() })
  for (const noAnswer of [null, '', [golongan]]) {
    expect(applyPrayerSessionAnswer(session, noAnswer)).toBe(session)
  }
  expect(() => applyPrayerSessionAnswer(session, { golongan: ['PUTRA'] })).toThrow()
})

test('only true closes a session', () => {
  expect(parsePrayerSession({ sesiDitutup: true }).sessionClosed).toBe(true)
  expect(parsePrayerSession({ sesiDitutup: 'true' }).sessionClosed).toBe(false)
})
