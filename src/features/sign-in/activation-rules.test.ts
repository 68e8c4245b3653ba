import { expect, test } from 'vitest'
import { canActivate, digitsOnly, fillDigits, nextBox, phoneProblem } from './activation-rules'

test.each([
  ['', 'Nomor HP tidak boleh kosong.'],
  ['08123456', 'Nomor HP tidak valid.'],
  ['081234567', null],
])('a code for "%s": %s', (phone, problem) => {
  expect(phoneProblem(phone)).toBe(problem)
})

test.each([
  ['short', 'abc123', 'abc123', false],
  ['letters only', 'bismillah', 'bismillah', false],
  ['digits only', '12345678', '12345678', false],
  ['confirmed with another one', 'bismillah1', 'bismillah2', false],
  ['confirmed without its trailing blank', 'bismillah1 ', 'bismillah1', false],
  ['good', 'bismillah1', 'bismillah1', true],
])('a password that is %s', (_what, password, confirmation, accepted) => {
  expect(canActivate({ phone: '081234567890', password, confirmation })).toBe(accepted)
})

test.each([
  ['a digit', '12', 2, '3', '123', 3],
  ['an emptied box', '123', 2, '', '12', 1],
  ['the whole code out of a message', '', 0, '123 456', '123456', 5],
  ['more digits than boxes', '12345', 5, '67', '123456', 5],
])('%s moves on through the boxes', (_what, before, at, typed, after, cursor) => {
  const boxes = Array.from({ length: 6 }, (_, box) => before[box] ?? '')
  const result = fillDigits(boxes, at, typed)
  expect(result.join('')).toBe(after)
  expect(nextBox(at, typed)).toBe(cursor)
})

test('only digits can be entered', () => {
  expect(digitsOnly('+62 812-3456')).toBe('628123456')
})
