import type { Page } from '@playwright/test'
import { goOffline, isReadOut, isSynced, openMenu, patiently } from './everyday'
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
import { expect, type School, test } from './fixtures'

// Each journey starts the face engine anew, which takes long.
test.beforeEach(() => test.slow())

const box = (page: Page, text: string | RegExp) =>
  page.getByRole('main').locator('[data-status]', { hasText: text })

async function openMultiFace(page: Page, school: School, signIn: (account: string) => Promise<void>) {
  const camera = await cameraOf(page)
  await enrolAstronaut(school, 'siswa-1')
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, /Multi-Face/, 'Absensi Multi-Face')
  return camera
}

async function unlock(page: Page) {
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByRole('button', { name: /Tercatat$/ })).toBeVisible(patiently)
}

test('two students pass together, and the one whose face is known is counted, also without a network', async ({
  context,
  page,
  school,
  signIn,
}) => {
  const camera = await openMultiFace(page, school, signIn)
  await page.getByLabel('Password Akun Anda').fill('salah')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByRole('alert')).toContainText('Password salah atau koneksi bermasalah.')
  await unlock(page)

  await camera.show({ at: 0.3 }, { who: 'other', at: 0.7 })
  await expect(page.getByRole('button', { name: '1 Tercatat' })).toBeVisible(untilEngineRuns)
  await expect(box(page, 'Ahmad Fauzan')).toHaveAttribute('data-status', /matched|alreadyScanned/)
  await expect(box(page, 'Tidak Dikenal')).toHaveAttribute('data-status', 'unmatched', patiently)
  await isReadOut(page)

  // He stays, and goes, and comes again.
  await goOffline(page)
  await expect(box(page, 'Ahmad Fauzan • Sudah Absen')).toBeVisible(patiently)
  await camera.show()
  await expect(box(page, /./)).toHaveCount(0, patiently)
  await camera.slip()
  await camera.show({})
  await expect(box(page, 'Ahmad Fauzan • Sudah Absen')).toBeVisible(patiently)
  await page.getByRole('button', { name: '1 Tercatat' }).click()
  const list = page.getByRole('dialog', { name: 'Tercatat' })
  await expect(list.getByRole('listitem')).toContainText(/Ahmad Fauzan.*Hadir/)
  await list.getByRole('button', { name: 'Tutup' }).click()
  await context.setOffline(false)

  await page.getByRole('button', { name: 'Kembali' }).click()
  const sent = async () => {
    const uploads = await school.received('absensi/sync')
    return uploads.flatMap(({ body }) => (body as { absensiList: object[] }).absensiList)
  }
  await expect.poll(sent, patiently).toMatchObject([{ siswaId: 'siswa-1', metodeVerifikasi: 'FACE' }])
})

test('in a hurried queue everybody is counted, and nobody stands under a name that is not theirs', async ({
  page,
  school,
  signIn,
}) => {
  await enrolQueue(school)
  const camera = await openMultiFace(page, school, signIn)
  await unlock(page)
  // The queue begins once the desk sees people.
  await camera.show({ tilt: 32 })
  await expect(box(page, 'Hadapkan wajah')).toBeVisible(untilEngineRuns)
  const read = await camera.hurry('[data-status="matched"], [data-status="alreadyScanned"]')
  expect(read).toEqual(queue.map(({ name }) => name))
  await page.getByRole('button', { name: 'Kembali' }).click()
  await expect.poll(() => countedAt(school), patiently).toEqual(queue.map(({ id }) => id))
})

test('a slow face service leaves nobody out, and puts nobody under the name of the one before', async ({
  page,
  school,
  signIn,
}) => {
  await enrolForSlowService(school, 'face-verify-multi')
  const camera = await openMultiFace(page, school, signIn)
  await unlock(page)
  await camera.show({ tilt: 32 })
  await expect(box(page, 'Hadapkan wajah')).toBeVisible(untilEngineRuns)
  const words = '[data-status="matched"], [data-status="alreadyScanned"]'
  isReadByNobodyElse(await camera.hurry(words, { gapMs: 0, withBadges: true }))
  await expect(page.getByRole('button', { name: `${queue.length} Tercatat` })).toBeVisible(patiently)
  await page.getByRole('button', { name: 'Kembali' }).click()
  await expect.poll(() => countedAt(school), patiently).toEqual(queue.map(({ id }) => id))
})

test('on a day without activities nobody is counted, and the screen says so', async ({
  page,
  school,
  signIn,
}) => {
  await endAllActivities(school)
  const camera = await openMultiFace(page, school, signIn)
  await unlock(page)
  await camera.show({})
  await expect(box(page, 'Ahmad Fauzan • Belum Tercatat')).toBeVisible(untilEngineRuns)
  await expect(page.locator('[data-status="matched"]')).toHaveCount(0)
  await expect(page.getByRole('button', { name: '0 Tercatat' })).toBeVisible()
  await page.getByRole('button', { name: 'Pilih Kegiatan' }).click()
  await expect(page.getByText('Tidak ada jadwal kegiatan hari Selasa.')).toBeVisible()
})

async function endAllActivities({ address }: School) {
  const ask = async (method: string, path: string, token = '', body?: object) => {
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` }
    const answer = await fetch(`${address}/api/${path}`, { method, headers, body: JSON.stringify(body) })
    if (!answer.ok) throw new Error(`${path}: ${answer.status}`)
    return answer.status === 204 ? null : answer.json()
  }
  const { token } = await ask('POST', 'auth/login', '', { email: 'admin', password: 'demo-selvagra' })
  const { data } = await ask('GET', 'absensi/kegiatan', token)
  await Promise.all(data.map(({ id }: { id: string }) => ask('DELETE', `absensi/kegiatan/${id}`, token)))
}
