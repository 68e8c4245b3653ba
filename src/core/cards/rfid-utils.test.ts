import { describe, expect, test } from 'vitest'
import { cardUidCandidates, hexUidToDecimal, nfcCardNumber, normalizeCardUid } from '.'

describe('normalizeCardUid', () => {
  test.each([
    ['A1:B2', '45729'],
    ['a1b2', '45729'],
    ['a1b', '6922'],
    ['04A1B2C3D4E5F607', '573898704515408132'],
    ['04 A1 B2 C3 D4 E5 F6 07 08 09', '42649446197120998744324'],
    ['0412', '412'],
    ['000123', '123'],
    ['0012\r\n', '12'],
    [' 12-34 ', '1234'],
    ['0000', '0'],
    ['12 AB ZZ', '12ABZZ'],
    ['a\tb1', 'A\tB1'],
    ['xyz', 'XYZ'],
    ['12/34', '12/34'],
    [' :-.\t', ''],
  ])('%j is %j, and stays so', (raw, number) => {
    expect(normalizeCardUid(raw)).toBe(number)
    expect(normalizeCardUid(number)).toBe(number)
  })
})

test('what is no hexadecimal number has no decimal form', () => {
  for (const text of ['', 'G1', 'A1 ', '-A']) expect(hexUidToDecimal(text)).toBeNull()
})

test('the phone reads the number that a USB reader types, also from an identifier without letters', () => {
  expect(nfcCardNumber('04123456')).toBe('1446253060')
  expect(nfcCardNumber('0A1B')).toBe('6922')
  expect(nfcCardNumber('')).toBe('')
})

describe('cardUidCandidates', () => {
  test.each([
    ['123', 'usb', ['123', '00000123', '0000000123', '7B000000']],
    ['1446253060', 'usb', ['1446253060', '04123456', '4123456']],
    ['04123456', 'nfc', ['1446253060', '4123456', '04123456', '0004123456', '40EB3E00']],
    ['xyz', 'usb', ['XYZ']],
    [' - ', 'usb', []],
    ['', 'nfc', []],
  ] as const)('%j from %s', (raw, source, forms) => {
    expect(cardUidCandidates(raw, source)).toEqual(forms)
  })
})

test.each(['04A23456', '04123456', '00123456', '12345678'])(
  'a card registered as %s is found by both readers',
  registered => {
    const stored = normalizeCardUid(registered)
    expect(cardUidCandidates(nfcCardNumber(registered), 'usb')).toContain(stored)
    expect(cardUidCandidates(registered, 'nfc')).toContain(stored)
  },
)
