import type { Page } from '@playwright/test'
import { isTold } from './everyday'
import { expect, test } from './fixtures'

const press = (page: Page, name: RegExp) => page.getByRole('button', { name }).click()
const start = (page: Page) => page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
const desk = (page: Page) => page.getByRole('heading', { name: 'Sekolah Formal' })
const passwordField = (page: Page) => page.getByLabel('Password Akun Anda')

test('a teacher confirms the password once for a desk, also when the page is reloaded', async ({
  page,
  signIn,
}) => {
  await signIn('guru')
  await press(page, /^Absensi Kegiatan/)
  await expect(page.getByRole('radio', { name: /Sekolah Formal/ })).toBeChecked()
  await start(page)
  await passwordField(page).fill('salah')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByText('Password salah atau koneksi bermasalah. Harap coba lagi.')).toBeVisible()
  await passwordField(page).fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(desk(page)).toBeVisible()

  await page.reload()
  await press(page, /^Absensi Kegiatan/)
  await start(page)
  await expect(desk(page)).toBeVisible()

  await page.getByRole('button', { name: 'Kembali' }).click()
  await press(page, /^Absensi Kegiatan/)
  await start(page)
  await expect(passwordField(page)).toBeVisible()
})

test('attendance for an activity that is over is opened on purpose only', async ({ page, signIn }) => {
  await signIn('guru')
  await press(page, /^Absensi Kegiatan/)
  await page.getByRole('radio', { name: /Shalat Subuh/ }).check()
  await start(page)
  await expect(page.getByText('Kegiatan "Shalat Subuh" telah berakhir pada pukul 05:30 WIB.')).toBeVisible()
  await page.getByRole('button', { name: 'Batal' }).click()
  await expect(page.getByRole('radio', { name: /Shalat Subuh/ })).toBeChecked()
  await start(page)
  await page.getByRole('button', { name: 'Lanjutkan Presensi' }).click()
  await expect(passwordField(page)).toBeVisible()
})

test('the office adds an activity, moves it and takes it away again', async ({ page, school, signIn }) => {
  await signIn('admin')
  await press(page, /^Lihat Semua Menu/)
  await press(page, /^Jadwal Kegiatan/)
  await page.getByRole('button', { name: 'Tambah' }).click()
  await page.getByLabel('Nama Kegiatan *').fill('Latihan Hadrah')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: /Jam Mulai/ }).click()
  await page.getByRole('button', { name: 'Jam 20' }).click()
  await page.getByRole('button', { name: 'Pilih' }).click()
  await page.getByRole('button', { name: /Jam Selesai/ }).click()
  await page.getByRole('button', { name: 'Jam 21' }).click()
  await page.getByRole('button', { name: 'Pilih' }).click()
  await page.getByRole('button', { name: 'Simpan Kegiatan' }).click()
  const activity = page.getByRole('listitem').filter({ hasText: 'Latihan Hadrah' })
  await expect(activity).toContainText('20:30 - 21:30')

  await activity.getByRole('button', { name: /20:30/ }).click()
  await page.getByRole('button', { name: 'Sabtu - Minggu' }).click()
  await page.getByRole('button', { name: 'Simpan Perubahan' }).click()
  await expect(activity).toContainText('Sab, Min')
  expect((await school.received('absensi/kegiatan/')).at(-1)).toMatchObject({
    method: 'PUT',
    body: { namaKegiatan: 'Latihan Hadrah', jamMulai: '20:30', hariAktif: ['Sabtu', 'Minggu'] },
  })

  await activity.getByRole('button', { name: 'Menu Latihan Hadrah' }).click()
  await page.getByRole('menuitem', { name: 'Hapus' }).click()
  await page.getByRole('button', { name: 'Hapus' }).click()
  await isTold(page, 'Kegiatan "Latihan Hadrah" berhasil dihapus.')
  await expect(activity).toBeHidden()
})

test('a desk that was muted stays muted after a restart', async ({ page, signIn }) => {
  const openSounds = async () => {
    await press(page, /^Absensi Kegiatan/)
    await page.getByRole('button', { name: 'Opsi Tambahan' }).click()
    await page.getByRole('menuitem', { name: 'Pengaturan Suara' }).click()
  }
  await signIn('guru')
  await openSounds()
  await page.getByRole('button', { name: 'Matikan Suara (Mute)' }).click()
  await page.getByRole('switch', { name: 'Suara Absensi Gagal' }).uncheck()
  await expect(page.getByRole('button', { name: 'Bisu (Mute)', exact: true })).toBeVisible()

  await page.reload()
  await openSounds()
  await expect(page.getByRole('button', { name: 'Bisu (Mute)', exact: true })).toBeVisible()
  await expect(page.getByRole('switch', { name: 'Suara Absensi Gagal' })).not.toBeChecked()

  await page.getByRole('button', { name: 'Reset ke Bawaan' }).click()
  await page.getByRole('button', { name: 'Reset', exact: true }).click()
  await expect(page.getByRole('button', { name: '80%' })).toBeVisible()
})
