import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { depositMethodsFor, validasiNominalSetoran, virtualAccountOf } from './deposit'

const tooLittle = 'Nominal setoran minimal Rp 10.000'

test.each([
  ['', 'Masukkan nominal setoran'],
  ['9999', tooLittle],
  ['10000', null],
  ['010000', null],
  ['9'.repeat(20), tooLittle],
])('the amount %j: %j', (text, problem) => {
  expect(validasiNominalSetoran(text)).toBe(problem)
})

test('only what leads to the student’s own account is offered', () => {
  const school = { ...settings, virtualAccountPrefix: '900', qris: { name: 'Pondok', picture: '/qris.png' } }
  const ahmad = { name: 'Ahmad', nis: '240001' }
  expect(depositMethodsFor(ahmad, school)).toEqual(['transfer', 'va', 'qris'])
  expect(virtualAccountOf(ahmad.nis, school)).toBe('900240001')
  expect(depositMethodsFor({ ...ahmad, nis: '' }, school)).toEqual(['transfer', 'qris'])
  expect(depositMethodsFor(ahmad, { ...school, virtualAccountPrefix: null, qris: null })).toEqual([
    'transfer',
  ])
  expect(depositMethodsFor({ ...ahmad, nis: '' }, { ...school, bankAccounts: [], qris: null })).toEqual([])
})
