import { expect, test } from 'vitest'
import { type ApiClient, apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { type LocalDatabase, localDatabaseProvider, SantriModel } from '@/core/database'
import { sample } from '@/core/database/testing'
import { createContainer } from '@/core/state'
import { loadSlotPhotos } from './load-slots'

const enrolled = 'mobilefacenet-192d'
const photo = `data:image/jpeg;base64,${btoa('photo')}`
const unreachable = 'uploads/two.jpg'

test.each([
  ['an enrolment without a network', { faceModelVersion: enrolled }, true],
  ['nobody enrolled, without a network', {}, false],
  ['an enrolment that still waits here', { faceModelVersion: enrolled, waiting: { slot2: photo } }, false],
  ['an enrolment that has come', { samplePhotos: { slot2: photo } }, false],
  [
    'an enrolment of which one photo has not come',
    { samplePhotos: { slot2: unreachable, slot3: photo } },
    true,
  ],
])('%s', async (_, { faceModelVersion = null, waiting = null, samplePhotos = null }: Known, isLacking) => {
  const apiGet = async (path: string) => {
    if (samplePhotos && path.startsWith('absensi')) return { data: { isEnrolled: true, samplePhotos } }
    throw new ApiException('Tidak dapat terhubung ke server.')
  }
  const api = { apiGet, baseUrl: 'https://school.test/api', initFuture: Promise.resolve() }
  const container = createContainer(
    apiClientProvider.overrideWith(() => api as unknown as ApiClient),
    localDatabaseProvider.overrideWith(
      () => ({ pendingFaceSamples: { get: async () => waiting } }) as unknown as LocalDatabase,
    ),
  )
  const student = sample(SantriModel, {
    serverId: 'ahmad',
    noInduk: '1',
    nama: 'Ahmad',
    status: 'aktif',
    faceModelVersion,
  })
  const loaded = await loadSlotPhotos(container, student, new AbortController().signal)
  expect(loaded.isLacking).toBe(isLacking)
  container.dispose()
})

interface Known {
  faceModelVersion?: string | null
  waiting?: object | null
  samplePhotos?: object | null
}
