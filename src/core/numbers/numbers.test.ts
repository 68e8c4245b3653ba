import { expect, test } from 'vitest'
import {
  formatRupiah,
  formatRupiahSymbol,
  lenientDouble,
  lenientInt,
  parseAmount,
  parseIntTrimmed,
  roundHalfAway,
  rupiahCurrencyFormat,
} from '.'

test.each([
  [1500000, 'Rp 1.500.000'],
  [-2500, '-Rp 2.500'],
  [999.5, 'Rp 1.000'],
  [null, 'Rp 0'],
  ['150000', 'Rp 150.000'],
  ['1.500.000', 'Rp 0'],
  ['lunas', 'Rp 0'],
  [Number.NaN, 'Rp 0'],
])('formatRupiah(%j) is %s', (value, text) => {
  expect(formatRupiah(value)).toBe(text)
})

test('the symbol brings its own blank', () => {
  expect(formatRupiahSymbol(1500)).toBe('Rp 1.500')
  expect(rupiahCurrencyFormat('Rp')(-1500)).toBe('-Rp1.500')
})

test.each([
  ['Rp 1.500.000', 1500000],
  ['1.500,50', 1500.5],
  ['1.500', 1500],
  ['1.5', 1.5],
  ['12.3456', 12.3456],
  ['1,5', 1.5],
  ['1,500', 1.5],
  ['-2.000', -2000],
  ['-Rp 2.500', -2500],
  ['Rp 1.500,-', 1500],
  ['Rp. 500', 500],
  ['Rp.1.500', 1500],
  ['', 0],
  ['-', 0],
  [true, 0],
  [7.25, 7.25],
])('parseAmount(%j) is %d', (value, amount) => {
  expect(parseAmount(value)).toBe(amount)
})

test.each([
  ['1.500', 1500],
  ['1.5', 1],
  ['2,5', 2],
  ['12.5000', 125000],
  ['Rp 12.500', 12500],
  ['-7', -7],
  ['abc', 0],
  [3.9, 3],
  [true, 0],
  [null, 0],
])('lenientInt(%j) is %d', (value, number) => {
  expect(lenientInt(value)).toBe(number)
})

test.each([
  ['0.25', 0.25],
  ['1,5', 0],
  [null, 0],
  [Number.POSITIVE_INFINITY, 0],
  [0.5, 0.5],
])('lenientDouble(%j) is %d', (value, number) => {
  expect(lenientDouble(value)).toBe(number)
})

test('a text is read as a whole number only if it holds nothing else', () => {
  expect([' 12 ', '-3', '007', '12.000', '7a', '1e3', ''].map(parseIntTrimmed)).toEqual([
    12,
    -3,
    7,
    null,
    null,
    null,
    null,
  ])
})

test('halves round away from zero', () => {
  expect([2.5, -2.5, 2.4, -0.2].map(roundHalfAway)).toEqual([3, -3, 2, 0])
})
