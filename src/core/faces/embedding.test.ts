/*
 * Checks how stored faces are recognised, read and averaged, and that the vector made without the
 * model depends on the bytes alone.
 */
import { expect, test, vi } from 'vitest'
import {
  isFaceEmbeddingPresent,
  isTemplateModelCompatible,
  parseEmbeddingText,
  pseudoEmbeddingFromBytes,
  weightedMeanEmbedding,
} from './embedding'

// Spaces around a name are ignored, but case counts. A blank name is taken as the unnamed model,
// which differs from this device's.
test.each([
  [' mobilefacenet_192d ', true],
  ['mobilefacenet-v1-192d', true],
  ['MobileFaceNet-192d', false],
  ['arcface-512d', false],
  ['face-api-128d', false],
  [' ', false],
])('a face of model "%s" can be compared: %s', (version, isCompatible) => {
  expect(isTemplateModelCompatible(version)).toBe(isCompatible)
})

// Five characters are the least: "[0.1]" just passes and "[1]" is too short. "0.123" is long
// enough but has neither a bracket nor a comma.
test.each([
  ['[0.1]', true],
  ['0.5,0.25', true],
  ['[1]', false],
  ['0.123', false],
  [' null ', false],
  ['[]', false],
  [null, false],
])('"%s" is a stored face: %s', (faceEmbedding, isPresent) => {
  expect(isFaceEmbeddingPresent({ faceEmbedding })).toBe(isPresent)
})

// Between commas an unusable part becomes 0 and keeps its place; in a list it drops out and the
// rest move up.
test.each([
  ['0.5,x,1e400', [0.5, 0, 0]],
  ['[1,"a",2]', [1, 2]],
  [
    [1, null, 3],
    [1, 3],
  ],
  ['{"a":1}', null],
  ['0.5', null],
  [[], null],
  [7, null],
])('%j reads as %j', (stored, numbers) => {
  expect(parseEmbeddingText(stored)).toEqual(numbers)
})

test('damaged JSON is no face', () => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue()
  expect(parseEmbeddingText('[1,,2]')).toBeNull()
  expect(warned).toHaveBeenCalledOnce()
  warned.mockRestore()
})

test('the mean weighs each picture, and leaves out those of another model', () => {
  // The first filled embedding sets the length to 2, so [9, 9, 9] is skipped. The sum is (3, 4),
  // whose length 5 gives 0.6 and 0.8.
  const mean = weightedMeanEmbedding([[], [1, 0], [9, 9, 9], [0, 1]], [5, 3, 7, 4])
  expect(mean.map(value => value.toFixed(2))).toEqual(['0.60', '0.80'])
  expect(weightedMeanEmbedding([[]], [1])).toEqual([])
})

test('without the model the same bytes always give the same vector', () => {
  const bytes = Uint8Array.from({ length: 1000 }, (_, index) => (index * 37) % 256)
  expect(pseudoEmbeddingFromBytes(bytes)).toEqual(pseudoEmbeddingFromBytes(bytes))
  expect(Math.hypot(...pseudoEmbeddingFromBytes(bytes))).toBeCloseTo(1)
  expect(pseudoEmbeddingFromBytes(new Uint8Array())).toEqual(new Array(192).fill(0))
})
