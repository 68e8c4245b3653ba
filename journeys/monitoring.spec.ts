import type { Page } from '@playwright/test'
import { cards, filterBy, goOffline, isSynced, openMenu, search, signOut } from './everyday'
import { expect, test } from './fixtures'

const lists = [
  { menu: 'Riwayat Sakit', title: 'Monitoring Sakit Santri', pages: [20, 31], choice: 'Aktif', left: 1 },
  { menu: 'Riwayat Santri Bertugas', pages: [20, 31], choice: 'Sedang Tugas', left: 31 },
  {
    menu: 'Riwayat Pelanggaran',
    title: 'Monitoring Pelanggaran',
    pages: [20, 31],
    choice: 'Sedang',
    left: 3,
  },
  {
    menu: 'Riwayat Prestasi',
    title: 'Monitoring Prestasi Santri',
    pages: [15, 30, 31],
    choice: 'Juara 2',
    left: 1,
  },
]

const back = (page: Page) => page.getByRole('button', { name: 'Kembali', exact: true }).click()

test('a teacher goes through the lists of this month, and finds one student in each', async ({
  page,
  signIn,
}) => {
  test.slow()
  await signIn('guru')
  await isSynced(page)
  for (const { menu, title = menu, pages, choice, left } of lists) {
    await openMenu(page, menu, title)
    const records = cards(page, title)
    for (const count of pages) {
      await expect(records).toHaveCount(count)
      await page.getByText(/^Menampilkan \d+ dari 31 data$/).scrollIntoViewIfNeeded()
    }
    await expect(page.getByText('✓ Semua data telah ditampilkan')).toBeVisible()

    await filterBy(page, choice)
    await expect(records).toHaveCount(Math.min(left, pages[0] as number))
    await page.getByRole('button', { name: /^Hapus filter/ }).click()
    await search(page, '240021')
    await expect(records).toHaveCount(1)
    await expect(records).toContainText('NIS: 240021')
    await filterBy(page, 'Hari Ini')
    await expect(records).toHaveCount(menu === 'Riwayat Santri Bertugas' ? 1 : 0)
    await back(page)
  }
})

test('in a dead spot the last lists are there, and the next person on the tablet sees none of them', async ({
  page,
  context,
  signIn,
}) => {
  test.slow()
  await signIn('guru')
  await isSynced(page)
  const open = {
    sick: () => openMenu(page, 'Riwayat Sakit', 'Monitoring Sakit Santri'),
    conduct: () => openMenu(page, 'Riwayat Pelanggaran', 'Monitoring Pelanggaran'),
  }
  await open.sick()
  await expect(cards(page, 'Monitoring Sakit Santri')).toHaveCount(20)
  await back(page)
  // The book of conduct is kept for offline use only when it is not filtered.
  await open.conduct()
  await expect(page.getByText('235 Poin')).toBeVisible()
  await filterBy(page, 'Semua Tanggal')
  await expect(page.getByText('240 Poin')).toBeVisible()
  await back(page)

  await goOffline(page)
  await open.sick()
  await expect(page.getByText('Mode Offline — Menampilkan riwayat sakit dari cache lokal')).toBeVisible()
  await expect(cards(page, 'Monitoring Sakit Santri')).toHaveCount(20)
  await back(page)
  await open.conduct()
  await expect(page.getByText('Data Belum Dapat Dimuat')).toBeVisible()
  await filterBy(page, 'Semua Tanggal')
  await expect(page.getByText('Mode Offline — Menampilkan data pelanggaran dari cache')).toBeVisible()
  await expect(cards(page, 'Monitoring Pelanggaran')).toHaveCount(20)
  await back(page)

  await context.setOffline(false)
  await signOut(page)
  await signIn('pengurus')
  await isSynced(page)
  await goOffline(page)
  await open.sick()
  await expect(page.getByText('Data Belum Dapat Dimuat')).toBeVisible()
  await back(page)
  await open.conduct()
  await filterBy(page, 'Semua Tanggal')
  await expect(page.getByText('Data Belum Dapat Dimuat')).toBeVisible()
  await expect(cards(page, 'Monitoring Pelanggaran')).toHaveCount(0)
})

test('a teacher who is a mother too looks after all students, or after her son alone', async ({
  page,
  signIn,
}) => {
  await signIn('rangkap')
  await isSynced(page)
  await openMenu(page, 'Riwayat Pelanggaran', 'Monitoring Pelanggaran')
  await expect(cards(page, 'Monitoring Pelanggaran')).toHaveCount(20)
  await page.getByRole('button', { name: 'Beralih ke Mode Anak Saya' }).click()
  const own = cards(page, 'Daftar Pelanggaran')
  await expect(own).toHaveCount(1)
  await expect(own).toContainText('Tidak mengikuti shalat berjamaah')
  await own.getByRole('button', { name: 'Lihat Bukti Foto' }).click()
  const evidence = page.getByRole('dialog', { name: 'Bukti: Tidak mengikuti shalat berjamaah' })
  await expect(evidence.getByRole('img', { name: 'Foto bukti' })).toBeVisible()
  await evidence.getByRole('button', { name: 'Tutup' }).click()
  await page.getByRole('button', { name: 'Beralih ke Mode Monitoring Pengurus' }).click()
  await expect(cards(page, 'Monitoring Pelanggaran')).toHaveCount(20)
})

test('a teacher who is a father too is shown the days of his own daughter, and of no other girl', async ({
  page,
  signIn,
}) => {
  await signIn('rangkap2')
  await isSynced(page)
  await openMenu(page, 'Riwayat Haid', 'Monitoring Udzur Haid')
  await expect(cards(page, 'Monitoring Udzur Haid')).toHaveCount(20)
  await page.getByRole('button', { name: 'Beralih ke Mode Anak Saya' }).click()
  await expect(page.getByRole('heading', { name: 'Daftar Riwayat Haid (0)' })).toBeVisible()
  await page.getByRole('button', { name: /^Muhammad Rizki/ }).click()
  await page.getByRole('dialog', { name: 'Pilih Anak' }).getByRole('button', { name: 'NIS: 240006' }).click()
  await expect(page.getByRole('heading', { name: 'Daftar Riwayat Haid (1)' })).toBeVisible()
  await expect(cards(page, 'Daftar Riwayat Haid')).toContainText('NIS: 240006')
})
