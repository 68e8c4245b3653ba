/*
 * Signs in a person who holds two roles, moves from the teacher's to the guardian's, and reads the
 * child picker there. Then the clock jumps and the page reloads, in that order, so the app starts
 * again with tokens it must renew.
 */
import { isSynced, patiently } from './everyday'
import { expect, test } from './fixtures'

test('a teacher whose school runs an older server finds both children, each with a name', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('rangkap2')
  await isSynced(page)
  await page.getByRole('button', { name: 'Guru, ganti peran' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Wali Santri' }).click()
  await expect(page.getByRole('button', { name: 'Wali Santri, ganti peran' })).toBeVisible(patiently)

  await page.getByRole('button', { name: 'Menu Portal Santri' }).click()
  await page.getByRole('combobox', { name: 'Pilih Anak' }).click()
  const names = await page.getByRole('option').allInnerTexts()
  // A set drops duplicates, so two children with the same label would give 1 here.
  expect(new Set(names).size).toBe(2)
  expect(names).not.toContain('-')

  // Its tokens end soon, and nobody is asked to sign in again.
  await page.context().clock.setSystemTime('2026-03-03T09:10:00+07:00')
  await page.reload()
  await expect(page.getByRole('button', { name: 'Wali Santri, ganti peran' })).toBeVisible()
  expect((await school.received('auth/refresh')).length).toBeGreaterThan(0)
})
