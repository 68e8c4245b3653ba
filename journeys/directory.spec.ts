import { goOffline, isSynced, openMenu } from './everyday'
import { expect, test } from './fixtures'

test('the office finds students without a network, also those who have left', async ({
  page,
  signIn,
  school,
}) => {
  await school.reset({ students: 95 })
  await signIn('pengurus')
  await isSynced(page)
  await goOffline(page)
  const totals = await page.evaluateHandle(() => {
    const seen = new Set<string | undefined>()
    const look = () => seen.add(document.body.textContent?.match(/Total \d+ santri/)?.[0])
    new MutationObserver(look).observe(document.body, { childList: true, subtree: true, characterData: true })
    return seen
  })
  await openMenu(page, 'Data Murid', 'Data Santri')
  const rows = page.getByRole('list', { name: 'Daftar santri' }).getByRole('listitem')
  await expect(page.getByText('Total 95 santri (Aktif)')).toBeVisible()
  await expect(rows).toHaveCount(40)
  // The list must not say, even for a moment, that there are no students.
  expect(await totals.evaluate(seen => [...seen].filter(Boolean))).toEqual(['Total 95 santri'])
  await rows.last().scrollIntoViewIfNeeded()
  await expect(rows).toHaveCount(80)

  const search = page.getByLabel('Cari nama atau nomor induk (NIS)')
  await search.fill('240097')
  await page.getByRole('button', { name: 'Cari di Semua Status' }).click()
  await expect(rows).toHaveText(/BOYONG/)
  await search.fill('ahmad fauzan')
  await rows.getByRole('button', { name: /NIS: 240001/ }).click()

  const sheet = page.getByRole('dialog', { name: 'Detail Santri' })
  await sheet.getByRole('button', { name: 'Absensi' }).click()
  await expect(sheet.getByRole('list', { name: 'Absensi' }).getByRole('listitem').first()).toBeVisible()
  await sheet.getByRole('button', { name: 'Foto Ahmad Fauzan' }).click()
  await expect(page.getByRole('dialog', { name: 'Ahmad Fauzan' })).toBeVisible()
})
