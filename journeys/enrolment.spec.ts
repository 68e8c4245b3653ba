import type { Page } from '@playwright/test'
import { goOffline, isReadOut, isSynced, isTold, openMenu, patiently } from './everyday'
import { cameraOf } from './face-camera'
import { expect, type School, test } from './fixtures'

const ahmad = (page: Page) => page.getByRole('listitem').filter({ hasText: 'Ahmad Fauzan' })
const sheet = (page: Page) => page.getByRole('dialog', { name: 'Face ID Ahmad Fauzan' })

/** The face engine is running once the camera's page asks for a face. */
async function takePhoto(page: Page, slot: string, stand: () => Promise<void>) {
  await sheet(page)
    .getByRole('button', { name: `Ambil Foto ${slot}` })
    .click()
  await expect(page.getByText('Posisikan wajah tepat di dalam garis oval')).toBeVisible(patiently)
  await stand()
  await page.getByRole('button', { name: 'Gunakan Foto' }).click(patiently)
}

const enrolments = async (school: School, method: string) =>
  (await school.received('absensi/face-enrollment/siswa-1')).filter(request => request.method === method)

test('a face enrolled or deleted without a network is enrolled or deleted at the school later', async ({
  page,
  context,
  school,
  signIn,
}) => {
  const camera = await cameraOf(page)
  await signIn('admin')
  await isSynced(page)
  await openMenu(page, 'Face ID Santri')
  await page.getByLabel('Cari nama, NIS, kelas, kamar').fill('ahmad fauzan')
  await expect(ahmad(page)).toContainText('1/3 Foto')
  await ahmad(page).getByRole('button', { name: /NIS/ }).click()
  await isReadOut(page)
  await takePhoto(page, 'Slot 2', () => camera.show({ size: 0.65 }))
  await camera.show()
  await goOffline(page)
  await takePhoto(page, 'Slot 3', () => camera.show({ size: 0.65, tilt: 4 }))
  await sheet(page).getByRole('button', { name: 'Simpan' }).click()
  await isTold(page, '2 sampel) untuk Ahmad Fauzan berhasil didaftarkan', patiently)
  await expect(ahmad(page)).toContainText('2/3 Foto')
  expect(await enrolments(school, 'PUT')).toEqual([])

  await context.setOffline(false)
  await expect.poll(() => enrolments(school, 'PUT'), patiently).toHaveLength(1)
  const [sent] = await enrolments(school, 'PUT')
  const photo = expect.stringMatching(/^data:image/)
  expect(sent?.body).toMatchObject({ samplePhotos: { slot2: photo, slot3: photo } })

  await goOffline(page)
  await ahmad(page).getByRole('button', { name: /NIS/ }).click()
  await expect(sheet(page)).toContainText('Foto wajah yang sudah terdaftar belum dapat dimuat')
  await sheet(page).getByRole('button', { name: 'Batal' }).click()
  await ahmad(page).getByRole('button', { name: 'Tindakan untuk Ahmad Fauzan' }).click()
  await page.getByRole('button', { name: 'Hapus Data Wajah' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Hapus', exact: true }).click()
  await isTold(page, 'Data wajah Ahmad Fauzan berhasil dihapus.')
  await expect(ahmad(page)).toContainText('1/3 Foto')

  const downloads = async () => (await school.received('sync/download')).length
  const before = await downloads()
  await context.setOffline(false)
  await expect.poll(() => enrolments(school, 'DELETE'), patiently).toHaveLength(1)
  await expect.poll(downloads, patiently).toBeGreaterThan(before)
  await isSynced(page)
  await expect(ahmad(page)).toContainText('1/3 Foto')
})
