import { expect, test } from 'vitest'
import { normaliseProfile } from '@/core/portal'
import { birthText, looksFemale } from './personal-facts'
import { discountText, periodText } from './scholarship'

test.each([
  [{ tipe_potongan: 'persen', nominal_potongan: 100 }, 'Bebas Biaya 100% (Penuh)'],
  [{ tipe_potongan: 'Persen', nominal_potongan: '25' }, 'Diskon 25%'],
  [{ tipe_potongan: 'nominal', nominal_potongan: '1.500.000' }, 'Potongan Rp 1.500.000'],
  [{ tipe_potongan: 'nominal', nominal_potongan: 100 }, 'Potongan Rp 100'],
  [{ tipe_potongan: 'full' }, 'Bebas Biaya 100% (Penuh)'],
  [{ scholarship_type: ' full ', tipe_potongan: 'persen', nominal_potongan: 5 }, 'Bebas Biaya 100% (Penuh)'],
  [{ nominal_potongan: 'banyak' }, 'Potongan Rp 0'],
])('the scholarship %j: %s', (entry, text) => {
  expect(discountText(entry)).toBe(text)
})

test('a scholarship without a year counts always', () => {
  expect(periodText({ semester: ' ' })).toBe('Periode: TA Semua Periode')
  expect(periodText({ tahun_ajaran: '2025/2026', semester: 'Ganjil' })).toBe('Periode: TA 2025/2026 (Ganjil)')
})

test.each([
  [{ tempat_lahir: 'Kota Baru', tanggal_lahir: '2009-07-01' }, 'Kota Baru, 01 Juli 2009'],
  [{ tempat_lahir: ' ', tanggal_lahir: '1 Juli 09' }, '1 Juli 09'],
  [{ tempat_lahir: 'Sleman' }, 'Sleman'],
  [{}, '-'],
])('born: %j reads "%s"', (profile, text) => {
  expect(birthText(normaliseProfile(profile))).toBe(text)
})

test.each(['Pr', ' perempuan', 'FEMALE', 'Putri', 'seorang wanita'])('%j is a girl', gender => {
  expect(looksFemale(gender)).toBe(true)
})

test.each(['Laki-laki', 'L', 'Pria', 'PUTRA', 'Male', ''])('%j is a boy', gender => {
  expect(looksFemale(gender)).toBe(false)
})
