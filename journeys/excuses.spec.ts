import type { Page } from '@playwright/test'
import { cards, goOffline, isSynced, isTold, openMenu, tapNotification } from './everyday'
import { expect, test } from './fixtures'

const save = (page: Page) => page.getByRole('button', { name: /^SIMPAN/ }).click()

async function choose(page: Page, nis: string) {
  await page.getByRole('textbox', { name: 'Ketik nama atau NIS santri' }).fill(nis)
  await page.getByRole('button', { name: new RegExp(nis) }).click()
  await page.getByRole('dialog').getByRole('button').first().click()
}

/** Picks a day in the calendar that the button opens. */
async function pick(page: Page, opener: RegExp | string, day: string) {
  await page.getByRole('button', { name: opener }).click()
  await page.getByRole('button', { name: day }).click()
  await page.getByRole('dialog').last().getByRole('button', { name: 'Simpan' }).click()
}

test('a student has a fever, stays in bed a day longer, and is well again', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await context.grantPermissions(['notifications'], { origin: school.address })
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, 'Udzur Sakit')
  await page.getByRole('tab', { name: 'Catat Sakit' }).click()
  await choose(page, '240001')
  await save(page)
  await expect(page.getByText('Jenis sakit wajib diisi')).toBeVisible()
  await page.getByLabel('Jenis Sakit / Diagnosa').fill(' Demam ')
  // At the office's computer this must not save what is still to be chosen.
  await page.keyboard.press('Enter')
  await page.getByLabel('Tipe Rawat').selectOption('Rawat Inap')
  await save(page)

  const ahmad = cards(page, 'Udzur Sakit').first()
  await expect(ahmad).toContainText('Ahmad Fauzan')
  await expect(ahmad).toContainText('SEDANG SAKIT')
  // The form that had the focus is gone.
  await expect(page.getByRole('heading', { name: 'Udzur Sakit', level: 1 })).toBeFocused()
  await expect(ahmad).toContainText('Diagnosa: Demam (RINGAN)')
  await expect(ahmad).toContainText('03 Mar 2026 s/d 05 Mar 2026')
  const requests = await school.received('udzur/sakit')
  expect(requests.find(({ method }) => method === 'POST')?.body).toEqual({
    siswaId: 'siswa-1',
    tanggalMulai: '2026-03-03',
    tanggalSelesai: '2026-03-05',
    jenisSakit: 'Demam',
    tingkatKeparahan: 'RINGAN',
    tipeRawat: 'RAWAT_INAP',
    catatan: '',
  })

  await tapNotification(context, 'Status Udzur Sakit Santri')
  await expect(page.getByRole('heading', { name: 'Monitoring Sakit Santri' })).toBeVisible()
  await expect(cards(page, 'Monitoring Sakit Santri').first()).toContainText('Ahmad Fauzan')
  await page.getByRole('button', { name: 'Kembali', exact: true }).click()

  await ahmad.getByRole('button', { name: 'Perpanjang' }).click()
  // The list may move while the calendar is open, so the calendar names the student.
  await expect(page.getByRole('dialog')).toContainText('Ahmad Fauzan')
  await page.getByRole('dialog').getByRole('button', { name: 'Simpan' }).click()
  await expect(ahmad).toContainText('03 Mar 2026 s/d 06 Mar 2026')
  await ahmad.getByRole('button', { name: 'Selesaikan (Sembuh)' }).click()
  await page.getByRole('button', { name: 'Ya, Selesai Sembuh' }).click()
  await expect(ahmad).toContainText('SELESAI')
  await expect(ahmad.getByRole('button')).toHaveCount(0)
  // The buttons of the card are gone, but the focus stays on the card.
  await expect(ahmad.locator(':focus')).toHaveCount(1)

  await page.getByRole('button', { name: 'Sedang Sakit' }).click()
  await expect(page.getByText('Ahmad Fauzan')).toBeHidden()

  // The tablet stayed open overnight.
  await page.clock.setSystemTime('2026-03-04T06:00:00+07:00')
  await page.getByRole('tab', { name: 'Catat Sakit' }).click()
  await page.getByRole('textbox', { name: 'Ketik nama atau NIS santri' }).click()
  await expect(page.getByRole('button', { name: /^Tanggal Mulai/ })).toContainText('04 Mar 2026')
})

test('a student goes to a contest for the morning, and nothing is lost when the line is dead', async ({
  page,
  context,
  signIn,
}) => {
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, 'Udzur Tugas')
  await page.getByRole('tab', { name: 'Input Tugas' }).click()
  await choose(page, '240002')
  await page.getByLabel('Jenis / Nama Tugas').fill('Delegasi Lomba')
  await page.getByLabel('Lokasi Tugas').fill('Sleman')
  await page.getByLabel('Penanggung Jawab').fill('Ust. Anwar')
  await expect(page.getByText('Durasi: 1 hari penuh')).toBeVisible()
  await page.getByText('Seharian', { exact: true }).click()
  await expect(page.getByText('Durasi: 3 jam')).toBeVisible()

  const back = page.getByRole('combobox', { name: 'Kembali' })
  await back.selectOption('07:45')
  await save(page)
  await isTold(page, 'Waktu kembali harus setelah waktu berangkat.')
  await back.selectOption('11:00')
  await goOffline(page)
  await save(page)
  await isTold(page, 'Gagal menyimpan data: ')
  await context.setOffline(false)
  await save(page)
  const aisyah = cards(page, 'Udzur Tugas').first()
  await expect(aisyah).toContainText('Tugas: Delegasi Lomba (Sleman)')
  await expect(aisyah).toContainText('03 Mar 2026 · 08:00 s/d 03 Mar 2026 · 11:00')
})

test('before a period is recorded, staff see what earlier ones say about it', async ({
  page,
  context,
  school,
  signIn,
}) => {
  const now = '2026-03-26T09:00:00+07:00'
  await school.reset({ now, students: 120 })
  await context.clock.setSystemTime(now)
  await signIn('pengurus')
  await isSynced(page)
  await openMenu(page, 'Udzur Haid')
  const openForm = () => page.getByRole('tab', { name: 'Catat Haid' }).click()
  await openForm()
  await choose(page, '240120')
  await expect(page.getByText('BELUM ADA RIWAYAT')).toBeVisible()
  await pick(page, /^Tanggal Mulai/, ', 4 Maret 2026')
  await save(page)
  await page.getByPlaceholder('Cari nama santri atau NIS...').fill('240120')
  const period = cards(page, 'Udzur Haid')
  await expect(period).toHaveCount(1)
  await expect(period).toContainText('04 Mar 2026 s/d 10 Mar 2026')
  await expect(period).toContainText('SELESAI')

  await openForm()
  await choose(page, '240120')
  await pick(page, /^Tanggal Mulai/, ', 25 Maret 2026')
  await expect(page.getByText('PERLU DITANYAKAN')).toBeVisible()
  await expect(page.getByText('Masa suci baru 14 hari sejak haid terakhir (minimal 15 hari).')).toBeVisible()
  await pick(page, /^Tanggal Mulai/, ', 26 Maret 2026')
  await expect(page.getByText('WAJAR', { exact: true })).toBeVisible()

  // The first entry was a slip.
  await page.getByRole('tab', { name: 'Riwayat & Aktif' }).click()
  await period.getByRole('button', { name: 'Batalkan (salah input)' }).click()
  await page.getByRole('button', { name: 'Ya, Batalkan' }).click()
  await expect(period).toHaveCount(0)
})
