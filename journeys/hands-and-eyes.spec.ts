import { ahmad, isReadOut, isSynced, openDesk, openMenu, result, scan } from './everyday'
import { expect, test } from './fixtures'

test('a teacher with a keyboard and a screen reader always knows where she is', async ({ page }) => {
  const heading = (name: string) => page.getByRole('heading', { name, level: 1 })
  const password = page.getByLabel('Password', { exact: true })
  await page.goto('/')
  await page.getByLabel('Username / NIS / Email').fill('guru')
  await password.fill('salah')
  await page.getByRole('button', { name: 'Masuk', exact: true }).press('Enter')
  await expect(page.getByRole('alert')).toBeVisible()
  await expect(password).toBeFocused()
  await isReadOut(page)

  await password.fill('demo-selvagra')
  await password.press('Enter')
  await expect(heading('Ust. Zainal Arifin')).toBeFocused()
  await isReadOut(page)

  const tile = page.getByRole('button', { name: /^Absensi Kegiatan/ })
  await tile.press('Enter')
  await expect(heading('Pilih Kegiatan Absensi')).toBeFocused()
  const begin = page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' })
  await expect(begin).toBeEnabled()
  await begin.press('Enter')
  await expect(page.getByLabel('Password Akun Anda')).toBeFocused()
  await isReadOut(page)
  await page.keyboard.press('Escape')
  await expect(begin).toBeFocused()
  await page.goBack()
  await expect(tile).toBeFocused()

  await page.getByRole('button', { name: 'Lihat Semua Menu' }).press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'Pengaturan Suara' }).press('Enter')
  await expect(heading('Pengaturan Suara')).toBeFocused()
})

test('a screen reader can follow the desk', async ({ page, signIn }) => {
  await signIn('guru')
  await openDesk(page)
  await isReadOut(page)
  await scan(page, ahmad)
  await expect(result(page, 'ABSENSI BERHASIL')).toBeVisible()
  await isReadOut(page)
})

test('a double tap opens a page and changes nothing on it', async ({ page, signIn }) => {
  await signIn('guru')
  const tile = page.getByRole('button', { name: /^Absensi Kegiatan/ })
  const current = page.getByRole('radio', { name: /Sekolah Formal/ })
  // Once its code is loaded, the page opens at once.
  await tile.click()
  await expect(current).toBeChecked()
  await page.getByRole('button', { name: 'Kembali' }).click()
  // The home screen has just opened again, and takes taps only after a moment.
  await tile.click({ trial: true })
  const box = await tile.boundingBox()
  if (!box) throw new Error('no tile')
  const tap = () => page.touchscreen.tap(box.x + 40, box.y + 40)
  await Promise.all([tap(), tap()])
  await expect(page.getByRole('heading', { name: 'Pilih Kegiatan Absensi' })).toBeVisible()
  await expect(current).toBeChecked()
})

test('a student found just above the on-screen keyboard is chosen with one tap', async ({ page, signIn }) => {
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, 'Udzur Sakit')
  await page.getByRole('tab', { name: 'Catat Sakit' }).click()
  const search = page.getByRole('textbox', { name: 'Ketik nama atau NIS santri' })
  await search.click()
  await page.setViewportSize({ width: 360, height: 400 })
  await search.fill('240001')
  await page.getByRole('button', { name: /^Ahmad Fauzan/ }).tap()
  await expect(page.getByRole('dialog', { name: 'Konfirmasi Santri' })).toBeVisible()
})

test('a father hears that a number has been copied while its sheet is open', async ({ page, signIn }) => {
  const button = (name: string | RegExp) => page.getByRole('button', { name })
  await signIn('wali')
  await button('Menu Portal Santri').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Tabungan' }).click()
  await button('Top Up').click()
  await page.getByLabel('Nominal Setoran (Rp)').fill('10000')
  await button(/^Transfer Bank/).click()
  const copy = button(/^Salin Nomor rekening/).first()
  await copy.click({ trial: true })
  // Stops the clock, so that the message stays while it is checked.
  await page.clock.pauseAt(new Date(await page.evaluate(() => Date.now() + 1000)))
  await copy.click()
  await expect(page.getByText(/^Nomor rekening (tidak dapat )?disalin$/)).toBeVisible()
  await isReadOut(page)
})
