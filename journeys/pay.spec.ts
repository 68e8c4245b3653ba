/*
 * Takes guards through their pay and their KPI. The first test reads the estimated total once and
 * holds it against the sum of its lines, the profile page, and the same page reloaded without a
 * network. It then hands the device to a second guard whose figures the school refuses, so the
 * network must be back before the sign-out and the faults set before the new sign-in. The second
 * test only reads scores and changes nothing.
 */
import type { Locator, Page } from '@playwright/test'
import { goOffline, home, isSynced, openMenu, patiently, signOut } from './everyday'
import { expect, test } from './fixtures'

const pay = (page: Page) => page.getByRole('region', { name: 'Estimasi pendapatan' })
/**
 * Keeps the digits alone: 'Rp 2.225.000' becomes 2225000. A minus sign would be lost, and text
 * without a digit gives 0.
 */
const rupiah = (text: string) => Number(text.replace(/\D/g, ''))

/** What each line adds, and the sum below them. */
async function amountsIn(place: Locator) {
  const amounts = (await place.getByRole('definition').allInnerTexts()).map(rupiah)
  // The last amount on the page counts as the sum. With no amounts at all, `lines` is empty and
  // `total` is undefined, which fails the check for more than 0.
  return { lines: amounts.slice(0, -1), total: amounts.at(-1) }
}
const sum = (amounts: readonly number[]) => amounts.reduce((total, amount) => total + amount, 0)

test('a guard sees why the pay is what it is', async ({ page, context, school, signIn }) => {
  await signIn('satpam')
  await isSynced(page)
  await openMenu(page, 'Gaji', 'Informasi Gaji')
  await expect(pay(page)).toContainText('Maret 2026', patiently)
  await expect(pay(page)).toContainText('Total Estimasi Gaji')
  const { lines, total } = await amountsIn(pay(page))
  // Must hold as well, since a page full of zeros would pass the comparison below.
  expect(total).toBeGreaterThan(0)
  expect(sum(lines)).toBe(total)

  await page.getByRole('button', { name: /^Tabel Skema Insentif/ }).click()
  await expect(page.getByRole('dialog').getByText('Anda')).toHaveCount(1)
  await page.getByRole('dialog').getByRole('button', { name: 'Tutup' }).click()

  // The official slip of a past month, first over a line that breaks.
  await school.fault({ path: 'payrolls/detail', kind: 'refused', times: 1 })
  const months = page.getByRole('list', { name: 'Riwayat Gaji Sebelumnya' })
  await expect(months.getByRole('listitem')).toHaveCount(6)
  await months.getByRole('button', { name: /^Februari 2026/ }).click()
  const slip = page.getByRole('dialog', { name: 'Slip Gaji' })
  await expect(slip).toContainText('Rincian slip belum dapat dimuat.')
  await expect(slip).not.toContainText('Shift Pagi')
  // The fault was set for one request, so this second one gets through.
  await slip.getByRole('button', { name: 'Coba Lagi' }).click()
  await expect(slip).toContainText('25 dari 26 shift')
  await expect(slip).toContainText('Total Gaji DiterimaRp 2.225.000')
  await slip.getByRole('button', { name: 'Tutup' }).click()

  await home(page).getByRole('button', { name: 'Profil', exact: true }).click()
  await expect(page.getByText('Total Estimasi Pendapatan')).toBeVisible()
  // `hasText` also matches a section that merely contains the right one. The last match in
  // document order is the innermost of such a nest.
  const income = page.locator('section', { hasText: 'ESTIMASI PENDAPATAN BULAN INI' }).last()
  expect((await amountsIn(income)).total).toBe(total)

  // In the guardhouse there is no network, and the phone was off.
  await goOffline(page)
  await page.reload()
  await openMenu(page, 'Gaji', 'Informasi Gaji')
  await expect(pay(page)).toBeVisible()
  // Compared with the total read while online, so a kept but different figure fails too.
  expect((await amountsIn(pay(page))).total).toBe(total)

  await context.setOffline(false)
  await page.reload()
  await signOut(page)
  // With fifty refusals for each path, a few repeated requests by the app still find no figures.
  for (const path of ['kpi/me', 'payrolls/detail', 'dashboard/satpam'])
    await school.fault({ path, kind: 'refused', times: 50, status: 503 })
  await signIn('satpam2')
  await openMenu(page, 'Gaji', 'Informasi Gaji')
  await expect(page.getByText('Gagal memuat data gaji')).toBeVisible(patiently)
  // Looked at after the error has appeared, because a page that is still loading has no pay region
  // either.
  await expect(pay(page)).toBeHidden()
})

test('a guard looks how this month goes, and how the last ones went', async ({ page, signIn }) => {
  await signIn('satpam')
  await openMenu(page, 'KPI Saya')
  const score = page.getByRole('region', { name: 'Skor KPI' })
  await expect(score).toContainText(/\d+Poin/, patiently)
  await expect(score).toContainText(/GRADE\s+[A-E]\+?Insentif/)
  await expect(page.getByText('Skor KPI ini masih berupa draf sementara')).toBeVisible()
  await expect(page.getByRole('list', { name: 'Rincian Nilai Komponen' }).getByRole('listitem')).toHaveCount(
    2,
  )
  await page.getByRole('button', { name: 'Kembali' }).click()

  await openMenu(page, 'Riwayat KPI', 'Riwayat KPI Saya')
  const trend = page.getByRole('list', { name: 'Tren KPI' }).getByRole('listitem')
  // Score and month stand in separate elements whose texts join without a space: '93Feb 2026' is
  // 93 for February. Passing an array also fixes the number of entries and their order, newest
  // first.
  await expect(trend).toHaveText(
    ['93Feb 2026', '88Jan 2026', '96Des 2025', '84Nov 2025', '77Okt 2025', '58Sep 2025'],
    patiently,
  )
  const [latest, first] = await Promise.all([trend.first().boundingBox(), trend.last().boundingBox()])
  // Newest comes first in the list but must be drawn furthest right. A missing box gives undefined
  // or NaN, and either makes the comparison fail.
  expect(latest?.x).toBeGreaterThan(first?.x ?? Number.NaN)
  const months = page.getByRole('list', { name: 'Riwayat per Bulan' }).getByRole('listitem')
  await expect(months.first()).toContainText('Februari 2026')
  await expect(months.first()).toContainText('+4.5')
  await expect(months.last()).toContainText('Status: Dikunci')
})
