import type { Page } from '@playwright/test'
import { goOffline, isReadOut, isSynced, openDesk, openMenu, patiently } from './everyday'
import {
  cameraOf,
  countedAt,
  enrolAstronaut,
  enrolForSlowService,
  enrolQueue,
  isReadByNobodyElse,
  queue,
  untilEngineRuns,
} from './face-camera'
import { expect, test } from './fixtures'

// Each journey starts the face engine anew, which takes long.
test.beforeEach(() => test.slow())

async function openFaceDesk(page: Page) {
  await openDesk(page)
  await page.getByRole('button', { name: 'Face ID' }).click()
  const invitation = page.getByText('Posisikan wajah Anda tepat di dalam garis oval')
  await expect(invitation).toBeVisible(untilEngineRuns)
}

test('a student without a card looks at the tablet, also without a network, and is counted once', async ({
  page,
  context,
  school,
  signIn,
}) => {
  const camera = await cameraOf(page)
  await enrolAstronaut(school, 'siswa-1')
  await signIn('guru')
  await openFaceDesk(page)
  await goOffline(page)
  await camera.show({})
  // Whoever stays before the camera is told repeatedly.
  const last = page.getByRole('region', { name: 'Hasil terakhir' })
  await expect(last).toContainText('SUDAH ABSEN', { timeout: 60_000 })
  await expect(last).toContainText('Ahmad Fauzan')
  await isReadOut(page)

  await camera.show()
  await context.setOffline(false)
  const sent = async () =>
    (await school.received('absensi/sync')).flatMap(
      ({ body }) => (body as { absensiList: object[] }).absensiList,
    )
  await page.getByRole('button', { name: 'Kembali' }).click()
  await expect
    .poll(sent, patiently)
    .toMatchObject([{ siswaId: 'siswa-1', status: 'Hadir', metodeVerifikasi: 'FACE' }])
})

test('a hurried queue is counted whole, and everybody reads their own name', async ({
  page,
  school,
  signIn,
}) => {
  const camera = await cameraOf(page)
  await enrolQueue(school)
  await signIn('guru')
  await openFaceDesk(page)
  const read = await camera.hurry('[aria-label="Hasil terakhir"] h2, [role="status"]')
  expect(read).toEqual(queue.map(({ name }) => name))
  await page.getByRole('button', { name: 'Kembali' }).click()
  await expect.poll(() => countedAt(school), patiently).toEqual(queue.map(({ id }) => id))
})

test('a slow face service leaves nobody out, and shows nobody the name of the one before', async ({
  page,
  school,
  signIn,
}) => {
  const camera = await cameraOf(page)
  await enrolForSlowService(school, 'face-verify')
  await signIn('guru')
  await openFaceDesk(page)
  const words = '[aria-label="Hasil terakhir"] h2, [role="status"]'
  isReadByNobodyElse(await camera.hurry(words, { gapMs: 0, withBadges: true }))
  await expect.poll(() => countedAt(school), { timeout: 60_000 }).toEqual(queue.map(({ id }) => id))
})

test('a teacher looks up who stands there, and then the next one', async ({ page, school, signIn }) => {
  const camera = await cameraOf(page)
  await enrolAstronaut(school, 'siswa-1')
  await signIn('guru')
  await isSynced(page)
  await openMenu(page, /^Profil Santri/, 'Pindai Wajah • Profil Santri')
  await camera.show({})
  await expect(page.getByRole('heading', { name: 'Ahmad Fauzan' })).toBeVisible(untilEngineRuns)
  await expect(page.getByText('NIS 240001')).toBeVisible()
  await isReadOut(page)
  await camera.show()
  await page.getByRole('button', { name: 'Pindai Santri Lain' }).last().click()
  await expect(page.getByRole('heading', { name: 'Pindai Wajah • Profil Santri' })).toBeVisible()
})
