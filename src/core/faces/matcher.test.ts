import { expect, test } from 'vitest'
import { SantriModel } from '@/core/database'
import { sample } from '@/core/database/testing'
import { type FaceTemplate, findBestFaceMatch } from './matcher'

/** A student whose face lies this far from the one that is looked for. */
function template(nama: string, distance: number, modelVersion = 'mobilefacenet-192d'): FaceTemplate {
  const student = sample(SantriModel, { serverId: nama, noInduk: nama, nama, status: 'aktif' })
  return { student, embedding: [distance, 0], modelVersion }
}
const match = (...templates: FaceTemplate[]) => findBestFaceMatch([0, 0], templates)

test.each([
  [0, 100, true],
  [0.58, 78.25, true],
  [0.6, 77.5, false],
  [0.8, 70, false],
  [1, 42, false],
  [1.3, 0, false],
])('a face at a distance of %d scores %d', (distance, similarity, isMatch) => {
  const found = match(template('ani', distance))
  expect(found?.similarity).toBeCloseTo(similarity)
  expect(found).toMatchObject({ isMatch, isAmbiguous: false, margin: 1, twin: false })
})

test('it never guesses between two who look alike', () => {
  const twins = match(template('ani', 0.45), template('budi', 0.4))
  expect(twins).toMatchObject({ student: { nama: 'budi' }, isMatch: false, isAmbiguous: true, twin: true })
  expect(twins?.margin).toBeCloseTo(0.05)
  // The same photo under two names.
  const equal = match(template('ani', 0.2), template('budi', 0.2))
  expect(equal).toMatchObject({ student: { nama: 'ani' }, isMatch: false, isAmbiguous: true, margin: 0 })
  expect(match(template('ani', 0.3), template('budi', 0.5))).toMatchObject({ isMatch: true, twin: true })
})

test('only faces of the own model are compared', () => {
  const others = [template('ani', 0, 'face-api-128d'), template('budi', 0, 'arcface-512d')]
  expect(match(...others)).toBeNull()
  expect(match(...others, template('citra', 0.5, 'mobilefacenet_192d'))?.student.nama).toBe('citra')
  expect(findBestFaceMatch([], [template('ani', 0)])).toBeNull()
})
