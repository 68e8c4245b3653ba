import { expect, test } from 'vitest'
import { scriptedPlatform } from '@/platform/scripted'
import { evaluateEnrollmentPhoto, isClearEnough, judgeClarity } from './clarity'

const sharp = { isBlurry: false, score: 200 }

test.each([
  ['sharp and well lit', 128, 30, sharp, 100, true],
  ['a little bright', 200, 30, sharp, 95.8, true],
  ['just too dark', 69.9, 30, sharp, 58, false],
  ['too bright', 211, 30, sharp, 58, false],
  ['blurred', 128, 30, { isBlurry: true, score: 60 }, 55, false],
  ['blurred beyond recognition', 128, 30, { isBlurry: true, score: 0 }, 40, false],
  ['soft and flat', 128, 14, { isBlurry: false, score: 70 }, 63.5, false],
])('%s', (_, brightness, contrast, blur, percentage, isGood) => {
  const clarity = judgeClarity(brightness, contrast, blur)
  expect(clarity.percentage).toBe(percentage)
  expect(isClearEnough(clarity)).toBe(isGood)
})

test('what lowers the score is told, the blur first', () => {
  expect(judgeClarity(30, 10, { isBlurry: true, score: 12.4 }).issues).toEqual([
    'Kamera goyang atau fokus buram (skor: 12 < 65.0)',
    'Foto terlalu gelap (kecerahan: 30/255, min 70)',
    'Kontras terlalu rendah (wajah kurang bertekstur)',
  ])
})

test('an empty file is no photo', async () => {
  const clarity = await evaluateEnrollmentPhoto(scriptedPlatform(), new Blob())
  expect(clarity).toMatchObject({ percentage: 0, rating: 'File Gambar Kosong' })
  expect(isClearEnough(clarity)).toBe(false)
})
