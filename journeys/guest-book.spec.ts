import { cards, goOffline, isSynced, openMenu, patiently } from './everyday'
import { expect, test } from './fixtures'

test('a guest is noted without a network and leaves with one, and the school hears of both', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('satpam')
  await isSynced(page)
  await openMenu(page, 'Buku Tamu')
  await goOffline(page)
  await page.getByRole('tab', { name: 'Catat Tamu' }).click()
  await page.getByLabel('Nama Tamu *').fill('Pak Darmawan')
  await page.getByLabel('Keperluan Kunjungan *').fill('Rapat wali murid')
  await page.getByRole('button', { name: 'CATAT TAMU MASUK' }).click()
  // The focus is on the new guest, so the keyboard and screen readers go on from there.
  await expect(page.locator(':focus').getByText('Pak Darmawan')).toBeVisible()
  await page.getByRole('button', { name: 'Sedang Berkunjung' }).click()
  const guest = cards(page, 'Tamu')
  await expect(guest).toContainText('Pak Darmawan')

  await context.setOffline(false)
  const heardOf = async () =>
    (await school.received('sync/upload')).flatMap(
      ({ body }) => (body as { guests?: unknown[] }).guests ?? [],
    )
  await expect.poll(heardOf, patiently).toMatchObject([{ guestName: 'Pak Darmawan', exitTime: null }])
  await guest.getByRole('button', { name: 'Checkout Keluar' }).click()
  await page.getByRole('button', { name: 'Ya, Keluar' }).click()
  await expect(guest).toHaveCount(0)
  await page.getByRole('button', { name: 'Sudah Keluar' }).click()
  await expect(guest).toContainText('SELESAI')
  await expect.poll(async () => (await school.received('/checkout')).length, patiently).toBe(1)
})
