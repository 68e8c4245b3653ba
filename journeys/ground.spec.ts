import { goOffline, isSynced } from './everyday'
import { expect, test } from './fixtures'

test('after one visit the application opens without a network', async ({ page, signIn }) => {
  await signIn('guru')
  await isSynced(page)
  await goOffline(page)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Jadwal Hari Ini' })).toBeVisible()
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await expect(page.getByRole('heading', { name: 'Pilih Kegiatan Absensi' })).toBeVisible()
})

test('a tablet that has lost the application’s files fetches them again, and opens without a network', async ({
  page,
  signIn,
}) => {
  await signIn('guru')
  await isSynced(page)
  const countFiles = () =>
    page.evaluate(async () => {
      const own = (await caches.keys()).filter(name => name.startsWith('corvanta-'))
      const files = await Promise.all(own.map(async name => (await caches.open(name)).keys()))
      return files.flat().length
    })
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  const before = await countFiles()
  await page.evaluate(async () => {
    for (const name of await caches.keys()) await caches.delete(name)
  })
  await page.reload()
  await expect.poll(countFiles).toBe(before)
  await goOffline(page)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Jadwal Hari Ini' })).toBeVisible()
})

test('a guard whose phone has lost its records gets them again, and is never told that the day is free', async ({
  page,
  signIn,
}) => {
  const shift = page.getByText('Shift Pagi: 06:00 - 14:00')
  await signIn('satpam')
  await isSynced(page)
  await expect(shift).toBeVisible()
  await page.goto('/manifest.webmanifest')
  await page.evaluate(
    () =>
      new Promise(resolve => {
        indexedDB.deleteDatabase('ordana_mobile').onsuccess = resolve
      }),
  )
  await page.goto('/')
  await expect(shift).toBeVisible()
})

test('the back gesture closes a dialog before it leaves the page, and leads home before it leaves the application', async ({
  page,
  signIn,
}) => {
  await signIn('guru')
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByRole('heading', { name: 'Pilih Kegiatan Absensi' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Jadwal Hari Ini' })).toBeVisible()
  await page.getByRole('button', { name: 'Profil', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Profil', exact: true })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Jadwal Hari Ini' })).toBeVisible()
})

test('a device whose database cannot be opened says why', async ({ page }) => {
  await page.goto('/manifest.webmanifest')
  await page.evaluate(
    () =>
      new Promise(resolve => {
        const newer = indexedDB.open('ordana_mobile', 1000)
        newer.onsuccess = () => resolve(newer.result.close())
      }),
  )
  await page.goto('/')
  await expect(page.getByRole('heading', { name: 'Inisialisasi Gagal' })).toBeVisible()
  await expect(page.getByText('Aplikasi sudah diperbarui. Muat ulang halaman ini')).toBeVisible()
})
