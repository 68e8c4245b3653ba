/*
 * Follows one guardian through the portal while the chosen child changes from son to daughter and
 * back. Every page is reached from the menu and left again with the back button, so the choice has
 * to outlive each page. The menu is read at the start and at the end, since its entries depend on
 * the child.
 */
import type { Page } from '@playwright/test'
import { cards, patiently } from './everyday'
import { expect, test } from './fixtures'

/**
 * A string matches any part of the name, in upper or lower case. Patterns with `^` pin the start
 * instead.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
const title = (page: Page) => page.getByRole('heading', { level: 1 })
const menu = (page: Page) => page.getByRole('dialog', { name: 'Menu Portal Santri' })
const back = (page: Page) => button(page, 'Kembali').click()

test('a mother looks at her son and her daughter, and every page follows her choice', async ({
  page,
  signIn,
}) => {
  await signIn('wali')
  await button(page, 'Menu Portal Santri').click()
  await expect(menu(page).getByRole('button', { name: 'Absensi Kegiatan' })).toBeVisible(patiently)
  // An entry that has not been drawn yet counts as hidden too, so the visible one above is awaited
  // first.
  await expect(menu(page).getByRole('button', { name: 'Riwayat Haid' })).toBeHidden()
  // If Material's style sheets came last, the letters would be white on white.
  await expect(menu(page)).toHaveCSS('background-color', 'rgb(20, 54, 38)')

  await menu(page).getByRole('button', { name: 'Data Pribadi' }).click()
  await expect(title(page)).toHaveText('Info Anak')
  const profile = page.getByRole('region', { name: 'Profil' })
  await expect(profile).toContainText('Ahmad Fauzan', patiently)
  await expect(profile).toContainText('Anak Kandung')
  await expect(page.getByText('Skema Reguler (Tanpa Beasiswa)')).toBeVisible()
  await button(page, /^Ahmad Fauzan/).click()
  await page.getByRole('dialog', { name: 'Pilih Anak' }).getByRole('button', { name: 'Aisyah Putri' }).click()
  await expect(profile).toContainText('Aisyah Putri', patiently)
  await expect(cards(page, 'Program Beasiswa Santri')).toContainText('Diskon 50%')
  await back(page)

  await button(page, 'Menu Portal Santri').click()
  // The 1 belongs to the entry's name, so the click waits until the menu shows that figure for the
  // daughter.
  await menu(page).getByRole('button', { name: 'Riwayat Haid 1' }).click(patiently)
  await expect(cards(page, 'Riwayat Haid')).toContainText('Lama7 hari', patiently)
  await back(page)

  await button(page, 'Menu Portal Santri').click()
  await menu(page).getByRole('button', { name: 'Absensi Kegiatan' }).click(patiently)
  const records = cards(page, 'Riwayat Absensi')
  await expect(records).toHaveCount(15, patiently)
  // Fifteen records are shown at first, and one more step brings all 30.
  await button(page, /^Muat Lebih Banyak/).click()
  await expect(page.getByText('Semua 30 catatan telah ditampilkan')).toBeVisible()
  await button(page, /^Terlambat/)
    .first()
    .click()
  await page.getByRole('combobox', { name: 'Pilih Anak' }).click()
  await page.getByRole('option', { name: 'Ahmad Fauzan' }).click()
  // Waits for the new child before the filter is checked, or the check could pass on the old
  // child's page.
  await expect(page.getByRole('combobox', { name: 'Pilih Anak' })).toHaveText('Ahmad Fauzan', patiently)
  await expect(button(page, /^Terlambat/).first()).toHaveAttribute('aria-pressed', 'true')
  await back(page)

  await button(page, 'Menu Portal Santri').click()
  // The son was chosen on the attendance page, and the menu must have followed.
  await expect(menu(page).getByRole('button', { name: 'Absensi Kegiatan' })).toBeVisible(patiently)
  await expect(menu(page).getByRole('button', { name: 'Riwayat Haid' })).toBeHidden()
})
