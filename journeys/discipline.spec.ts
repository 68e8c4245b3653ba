import type { Page } from '@playwright/test'
import { cards, goOffline, isSynced, isTold, openMenu, patiently, signOut } from './everyday'
import { expect, test } from './fixtures'

async function addPhoto(page: Page) {
  await page.getByRole('button', { name: 'Tambah Foto' }).click()
  const asked = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Pilih dari Galeri' }).click()
  await (await asked).setFiles('src/platform/face-engine/astronaut.jpg')
}

test('a violation is noted in a dead spot with its photos, and the school hears of it once', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, /^Pelanggaran/, 'Pelanggaran')
  await goOffline(page)
  await page.getByRole('tab', { name: 'Catat Baru' }).click()
  await page.getByPlaceholder('Cari nama atau NIS santri aktif...').fill('240001')
  await page.getByRole('button', { name: /^Ahmad Fauzan/ }).click()
  await page.getByRole('button', { name: 'Pilih Santri Ini' }).click()
  await page.getByRole('button', { name: 'SIMPAN LAPORAN' }).click()
  await isTold(page, 'Lengkapi data santri dan jenis pelanggaran!')

  await page.getByRole('button', { name: /^Jenis Pelanggaran/ }).click()
  await page.getByPlaceholder('Cari jenis pelanggaran...').fill('telepon')
  await page.getByRole('button', { name: /^Membawa telepon genggam/ }).click()
  await expect(page.getByText('Pengurangan Poin: -30 Poin')).toBeVisible()
  await addPhoto(page)
  await expect(page.getByRole('img', { name: 'Foto 1' })).toBeVisible()
  await addPhoto(page)
  await expect(page.getByRole('img', { name: 'Foto 2' })).toBeVisible()
  await page.getByRole('button', { name: 'SIMPAN LAPORAN' }).click()

  const [first, all] = [cards(page, 'Pelanggaran hari ini').first(), cards(page, 'Pelanggaran hari ini')]
  await expect(first).toContainText('Ahmad Fauzan')
  await expect(first).toContainText('⏳ Belum Sync')
  await expect(all).toHaveCount(1)
  await first.getByRole('button', { name: 'Lihat bukti foto Ahmad Fauzan' }).click()
  await expect(page.getByRole('dialog', { name: 'Bukti: Ahmad Fauzan' })).toContainText('(1/2)')
  await page.getByRole('button', { name: 'Tutup' }).click()

  await context.setOffline(false)
  await expect(first).not.toContainText('Belum Sync', patiently)
  const uploads = await school.received('sync/upload')
  const violations = uploads.flatMap(({ body }) => (body as { violations?: unknown[] }).violations ?? [])
  expect(violations).toMatchObject([{ studentId: 'siswa-1', points: 30 }])
})

test('a teacher writes to two of the management; a student only reads', async ({ page, signIn }) => {
  await signIn('guru')
  await isSynced(page)
  await openMenu(page, 'Lapor Pengurus')
  const recipient = (name: string) =>
    page.getByRole('list', { name: 'Pengurus' }).getByRole('button', { name })
  const send = page.getByRole('button', { name: /^Kirim WhatsApp/ })
  const message = page.getByLabel('Isi Pesan / Laporan Kejadian')
  await recipient('Hasan Basri').click()
  await recipient('Lilis Suryani').click()
  await message.fill('Air ')
  await expect(send).toBeDisabled()
  await message.fill('Banjir')
  await send.click()
  await expect(page.getByRole('tab', { name: 'Riwayat (2)' })).toHaveAttribute('aria-selected', 'true')
  await expect(cards(page, 'Pesan terkirim').filter({ hasText: 'Antrian' })).toHaveCount(2)

  await page.getByRole('tab', { name: 'Kirim Pesan' }).click()
  await expect(message).toHaveValue('')
  await page.getByRole('button', { name: 'Pilih Tersedia' }).click()
  await expect(send).toHaveText('Kirim WhatsApp (20 Pengurus)')
  await recipient('Ust. Ridwan').click()
  await isTold(page, 'Maksimal 20 pengurus per pengiriman.')
  await expect(send).toHaveText('Kirim WhatsApp (20 Pengurus)')

  await page.getByRole('button', { name: 'Kembali', exact: true }).click()
  await signOut(page)
  await signIn('santri')
  await isSynced(page)
  await openMenu(page, 'Lapor Pengurus')
  await expect(page.getByText('Akun Anda hanya memiliki akses baca tanpa izin mengirim pesan.')).toBeVisible()
  await expect(send).toBeHidden()
  await expect(recipient('Hasan Basri')).toBeDisabled()
})

test('a student reads their own violations, and never gets to the page where staff record them', async ({
  page,
  signIn,
}) => {
  await signIn('santri')
  await isSynced(page)
  await openMenu(page, /^Pelanggaran/, 'Riwayat Pelanggaran')
  await expect(page.getByRole('heading', { name: /^Daftar/ })).toBeVisible()
  await expect(page.getByRole('tab', { name: 'Catat Baru' })).toBeHidden()
})
