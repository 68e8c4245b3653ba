/*
 * Plays two guards who arrange their shifts: one accepts a swap and asks for another, and one
 * requests leave and withdraws it. Both fill the forms through choose, which picks from a dialog,
 * and read the outcome from the cards of a section. The swap test also compares the requests that
 * reached the school.
 */
import type { Page } from '@playwright/test'
import { cards, isReadOut, openMenu } from './everyday'
import { expect, test } from './fixtures'

/**
 * A field is a button that opens a dialog of choices. The choice is looked up inside that dialog,
 * so equal text elsewhere on the page does not interfere.
 */
async function choose(page: Page, field: string, choice: RegExp) {
  await page.getByRole('button', { name: field }).click()
  await page.getByRole('dialog').getByRole('button', { name: choice }).click()
}

test('a guard takes over a colleague’s shift, and asks for another one that leaves enough rest', async ({
  page,
  signIn,
  school,
}) => {
  await signIn('satpam2')
  await openMenu(page, /Tukar Shift/, 'Izin & Pertukaran')
  const asked = cards(page, 'Permintaan Masuk')
  await expect(asked).toContainText('Dari: Slamet Riyadi')
  await asked.getByRole('button', { name: 'Setujui' }).click()
  await expect(asked).toContainText('DISETUJUI')
  await expect(asked.getByRole('button')).toHaveCount(0)
  // The buttons of the card are gone, but the focus stays on the card.
  await expect(asked.locator(':focus')).toHaveCount(1)

  // The shift that was taken over is the guard's own now.
  await choose(page, 'Jadwal Anda yang Ingin Ditukar *', /^Shift Pagi/)
  await choose(page, 'Jadwal Anda yang Ingin Ditukar *', /^Shift Siang .* Rabu, 11 Mar 2026/)
  await choose(page, 'Rekan Satpam Penerima *', /Slamet Riyadi/)
  // This shift leaves 0.0 hours of rest where 8 are required, so choosing it must bring up the
  // warning.
  await choose(page, 'Jadwal Shift Rekan yang Anda Inginkan *', /Kamis, 12 Mar 2026 \[ESTAFET - 0.0 JAM\]$/)
  await expect(page.getByRole('alert')).toContainText('istirahat hanya 0.0 jam, minimal 8 jam')
  await page.getByLabel('Alasan Pertukaran *').fill('Mengantar anak ke dokter')
  await page.getByRole('button', { name: 'AJUKAN TUKAR SHIFT' }).click()
  await isReadOut(page)

  // The $ demands that the label ends with the date, which excludes choices with a remark behind
  // it, such as '[ESTAFET - 0.0 JAM]'.
  await choose(page, 'Jadwal Shift Rekan yang Anda Inginkan *', /Rabu, 11 Mar 2026$/)
  await page.getByRole('button', { name: 'AJUKAN TUKAR SHIFT' }).click()
  await expect(cards(page, 'Riwayat Pengajuan Anda')).toContainText('Penerima: Slamet Riyadi')
  await expect(cards(page, 'Riwayat Pengajuan Anda')).toContainText('MENUNGGU')
  // Exactly one POST is expected although the form was submitted twice: the attempt with too
  // little rest must not have reached the school.
  const sent = (await school.received('swap-requests')).filter(({ method }) => method === 'POST')
  expect(sent.map(({ body }) => body)).toEqual([
    {
      requestingScheduleId: 'jadwal-user-satpam2-2026-03-11',
      targetUserId: 'user-satpam',
      targetScheduleId: 'jadwal-user-satpam-2026-03-11',
      reason: 'Mengantar anak ke dokter',
    },
  ])
})

test('a guard who is ill asks for leave, and takes it back when well again', async ({ page, signIn }) => {
  await signIn('satpam')
  await openMenu(page, /Izin Satpam/, 'Izin & Pertukaran')
  await choose(page, 'Pilih Jadwal Shift *', /Kamis, 05 Mar 2026/)
  await page.getByLabel('Alasan Tidak Masuk *').fill('Sakit demam')
  await page.getByRole('button', { name: 'AJUKAN IZIN ABSEN' }).click()
  const leave = cards(page, 'Riwayat Pengajuan Izin')
  await expect(leave).toContainText('MENUNGGU')
  await isReadOut(page)

  await leave.getByRole('button', { name: 'Batalkan Pengajuan' }).click()
  await page.getByRole('button', { name: 'Ya, Batalkan' }).click()
  await expect(leave).toContainText('BATAL')
  // A withdrawn request offers nothing more to press, so it cannot be cancelled twice.
  await expect(leave.getByRole('button')).toHaveCount(0)
})
