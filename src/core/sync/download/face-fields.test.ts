import { expect, test } from 'vitest'
import { mergeStudentFaceFields } from './face-fields'
import { student } from './scripted-school'

const OWN = '[0.1,0.2,0.3]'
const OTHER = '[0.4,0.5,0.6]'
const device = 'mobilefacenet-192d'
const online = 'arcface-512d'
const local = (values: object = {}) =>
  student({ faceEmbedding: OWN, faceModelVersion: device, faceSampleCount: 2, ...values })

test.each([
  ['a new student without a face', {}, null, [null, null, true, 0]],
  ['"[]" is no face', { faceEmbedding: [], faceEmbedding192d: '[]' }, null, [null, null, true, 0]],
  ['a face of an unnamed model', { faceEmbedding: OTHER }, null, [OTHER, 'face-api-128d', true, 1]],
  ['a list of 192 values', { embedding192d: [0.4, 0.5, 0.6] }, local(), [OTHER, device, true, 2]],
  [
    'the own face is preferred to an online one',
    { faceEmbedding: OTHER, faceModelVersion: online },
    local(),
    [OWN, device, true, 2],
  ],
  [
    'an online face where there is no own one',
    { faceEmbedding: OTHER, faceModelVersion: online },
    local({ faceEmbedding: null }),
    [OTHER, online, true, 2],
  ],
  [
    'the newer face of another device',
    { faceEmbedding: OTHER, faceModelVersion: device },
    local(),
    [OTHER, device, true, 2],
  ],
  ['a face that the school lacks goes up again', {}, local(), [OWN, device, false, 2]],
  ['except that of somebody who has left', { status: 'lulus' }, local(), [null, null, true, 0]],
  [
    'an unsent face stays',
    { faceEmbedding192d: OTHER },
    local({ faceEmbeddingSynced: false }),
    [OWN, device, false, 2],
  ],
  [
    'a face deleted here stays away until the school has heard of it',
    { faceEmbedding192d: OTHER, faceSampleCount: 3 },
    local({ faceEmbedding: null, faceEmbeddingSynced: false }),
    [null, null, false, 0],
  ],
])('%s', (_, server, stored, expected) => {
  const face = mergeStudentFaceFields(server, stored)
  expect([face.faceEmbedding, face.faceModelVersion, face.faceEmbeddingSynced, face.faceSampleCount]).toEqual(
    expected,
  )
})

test.each([
  [{ faceSampleCount: '3' }, 3],
  [{ faceSampleCount: 'tiga' }, 0],
  [{ faceSamplePhotos: '{"slot1":"a","slot2":"b","slot3":" ","slot4":"d"}' }, 3],
  [{ samplePhotos: { slot1: 'a', slot2: null } }, 1],
  [{ samplePhotos: '{' }, 0],
])('%j counts %i samples', (server, count) => {
  expect(mergeStudentFaceFields(server, local()).faceSampleCount).toBe(count)
})
