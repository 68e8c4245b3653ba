import type { Page } from '@playwright/test'
import { fatherCard } from '../school/data/families'
import { cards, home, isSynced, openMenu, scan } from './everyday'
import { expect, type School, test } from './fixtures'

const press = async (page: Page, ...names: (string | RegExp)[]) => {
  for (const name of names) await page.getByRole('button', { name, exact: true }).click()
}

const goHome = async (page: Page) => {
  await press(page, 'Kembali')
  await expect(home(page)).toBeVisible()
}

/** The school carries out the requests, but this many of its answers never arrive. */
const loseAnswers = (school: School, path: string, times: number) =>
  school.fault({ path, method: 'POST', kind: 'lost', times })

const timesSent = async (school: School, path: string) =>
  (await school.received(path)).filter(each => each.method === 'POST' && each.path === path).length

async function letGo(page: Page, name: string) {
  await page.getByRole('tab', { name: 'Ajukan' }).click()
  await page.getByLabel('Ketik nama atau NIS santri').fill(name)
  await cards(page, 'Santri mukim').first().getByRole('button').click()
  await press(page, 'Pilih Santri Ini', 'Pindah sekolah', 'Ajukan', 'Tidak')
}

/** The list is shown once the request counts as made. */
const withdrawalOf = (page: Page, name: string) => cards(page, 'Pengajuan boyong').filter({ hasText: name })

test('the browser repeats a request without an answer, and one press stays one record', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('ketua')
  await isSynced(page)

  await openMenu(page, 'Kunjungan Wali', 'Kunjungan Wali Santri')
  await scan(page, fatherCard)
  await page.getByRole('button', { name: /^Aisyah Putri/ }).click()
  await loseAnswers(school, 'visitor-logs', 1)
  await press(page, 'Panggil Santri')
  await expect(page.getByRole('heading', { name: 'Kunjungan & Panggilan Tercatat' })).toBeVisible()
  expect(await timesSent(school, 'visitor-logs')).toBe(2)
  await page.getByRole('tab', { name: 'Riwayat' }).click()
  await expect(cards(page, 'Riwayat kunjungan').filter({ hasText: 'Aisyah Putri' })).toHaveCount(1)
  await goHome(page)

  await openMenu(page, 'Lapor Pengurus')
  for (const name of ['Hasan Basri', 'Lilis Suryani'])
    await page.getByRole('list', { name: 'Pengurus' }).getByRole('button', { name }).click()
  await page.getByLabel('Isi Pesan / Laporan Kejadian').fill('Banjir')
  await loseAnswers(school, 'lapor-pengurus/send', 1)
  await press(page, /^Kirim WhatsApp/)
  await expect(page.getByRole('tab', { name: 'Riwayat (2)' })).toBeVisible()
  expect(await timesSent(school, 'lapor-pengurus/send')).toBe(2)
  await goHome(page)

  await openMenu(page, 'Santri Boyong')
  await loseAnswers(school, 'boyong', 1)
  await letGo(page, 'Ahmad Fauzan')
  await expect(withdrawalOf(page, 'Ahmad Fauzan')).toHaveCount(1)
  expect(await timesSent(school, 'boyong')).toBe(2)
})

test('where no answer arrives at all, the school’s lists tell what has become of it', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('ketua')
  await isSynced(page)
  await openMenu(page, 'Santri Boyong')
  await loseAnswers(school, 'boyong', 99)
  await letGo(page, 'Ahmad Fauzan')
  await expect(withdrawalOf(page, 'Ahmad Fauzan')).toHaveCount(1)
  await press(page, 'Batalkan boyong Ahmad Fauzan')
  await page.getByLabel('Alasan').fill('Salah santri')
  await press(page, 'Batalkan boyong')
  await expect(withdrawalOf(page, 'Ahmad Fauzan')).toHaveCount(0)
  await goHome(page)

  await openMenu(page, /^Jadwal Kegiatan/)
  await loseAnswers(school, 'absensi/kegiatan', 99)
  await press(page, 'Tambah')
  await page.getByLabel('Nama Kegiatan *').fill('Latihan Hadrah')
  await press(page, 'Simpan Kegiatan')
  await expect(page.getByText('Mungkin sudah berhasil. Periksa dahulu sebelum mencoba lagi.')).toBeVisible()
  await press(page, 'Tutup')
  await expect(page.getByRole('listitem').filter({ hasText: 'Latihan Hadrah' })).toHaveCount(1)
})
