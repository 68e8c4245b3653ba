/*
 * Follows the lists of students on leave through the eyes of a teacher, a father, and a teacher
 * who is also a mother. The lists load in steps, can be filtered and searched, and change with the
 * chosen child or mode. One test depends strictly on its order: the list is opened online first,
 * so that there is a copy to show offline, and then another person signs in on the same device and
 * must not get that copy.
 */
import { cards, filterBy, goOffline, isSynced, openMenu, search, signOut } from './everyday'
import { expect, test } from './fixtures'

test('a teacher looks who is still at home, and who is late', async ({ page, signIn }) => {
  await signIn('guru')
  await isSynced(page)
  await openMenu(page, 'Santri Izin Pulang')
  const permits = cards(page, 'Santri Izin Pulang')
  await expect(permits).toHaveCount(15)
  // The list grows by fifteen at a time: 15, then 30, then 31 with the last one. Waiting for each
  // count keeps the next scroll from running ahead of the loading.
  for (const count of [30, 31]) {
    await page.getByText(/^Menampilkan \d+ dari 31 data$/).scrollIntoViewIfNeeded()
    await expect(permits).toHaveCount(count)
  }
  await expect(page.getByText('✓ Semua data telah ditampilkan')).toBeVisible()

  // Gone since last month, and not back yet.
  await filterBy(page, 'Terlambat')
  await expect(permits).toHaveCount(1)
  // A click needs exactly one match, which the filter has just made sure of.
  await permits.getByRole('button').click()
  const sheet = page.getByRole('dialog', { name: 'Detail Izin Pulang' })
  await expect(sheet).toContainText('Waktu Keluar: 08:00 WIB')
  await expect(sheet).toContainText('Alasan Pulang: Menjenguk nenek')
  await sheet.getByRole('button', { name: 'Tutup' }).click()

  await search(page, 'tidak ada')
  await expect(page.getByText('Tidak ditemukan data yang cocok dengan filter yang dipilih.')).toBeVisible()
})

test('in a dead spot the last list is there, and the next person on the tablet sees none of it', async ({
  page,
  context,
  signIn,
}) => {
  await signIn('guru')
  await isSynced(page)
  await openMenu(page, 'Santri Izin Keluar')
  const permits = cards(page, 'Santri Izin Keluar')
  await expect(permits).toHaveCount(15)
  // Leaves the list while there is still a network, so that it has to be opened afresh without
  // one.
  await page.getByRole('button', { name: 'Kembali', exact: true }).click()

  await goOffline(page)
  await openMenu(page, 'Santri Izin Keluar')
  await expect(page.getByText('Mode Offline — Menampilkan data izin dari cache')).toBeVisible()
  await search(page, '240007')
  // `permits` is looked up anew at each use, so it also fits the list as opened the second time.
  await expect(permits).toHaveCount(1)
  await expect(permits).toContainText('Di Luar')
  await context.setOffline(false)
  // Nobody reloads here: the notice has to go once the network is back.
  await expect(page.getByText('Mode Offline — Menampilkan data izin dari cache')).toBeHidden()

  await signOut(page)
  await signIn('pengurus')
  await isSynced(page)
  // This person has not opened the list while online, so any card that shows up now would come
  // from the teacher's copy.
  await goOffline(page)
  await openMenu(page, 'Santri Izin Keluar')
  await expect(page.getByText('Data Belum Dapat Dimuat')).toBeVisible()
  // Zero cards would also be true of a page still loading, hence the wait for the message before
  // it.
  await expect(permits).toHaveCount(0)
})

test('a father follows his children one at a time', async ({ page, signIn }) => {
  await signIn('wali')
  await page.getByRole('button', { name: 'Menu Portal Santri' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Izin Keluar' }).click()
  await expect(page.getByRole('heading', { name: 'Daftar Izin Keluar (1)' })).toBeVisible()
  await page.getByRole('button', { name: /^Ahmad Fauzan/ }).click()
  await page.getByRole('dialog', { name: 'Pilih Anak' }).getByRole('button', { name: 'Aisyah Putri' }).click()
  // The heading carries the number of permits, so 1 turning into 0 shows that the list itself
  // changed, and not just the name above it.
  await expect(page.getByRole('heading', { name: 'Daftar Izin Keluar (0)' })).toBeVisible()
  await expect(page.getByText('Belum Ada Izin Keluar')).toBeVisible()
  await expect(page.getByPlaceholder('Cari santri / NIS...')).toHaveCount(0)
})

test('a teacher who is a mother too changes between all students and her own child', async ({
  page,
  signIn,
}) => {
  await signIn('rangkap')
  await isSynced(page)
  await openMenu(page, 'Santri Izin Pulang')
  await expect(cards(page, 'Santri Izin Pulang')).toHaveCount(15)
  await page.getByRole('button', { name: 'Beralih ke Mode Anak Saya' }).click()
  await expect(page.getByText('Muhammad Rizki')).toBeVisible()
  // Her child's name is plain text. For the father above it is a button that opens the choice
  // between two children, and here there is nothing to choose.
  await expect(page.getByRole('button', { name: /^Muhammad Rizki/ })).toHaveCount(0)
  await expect(cards(page, 'Daftar Izin Pulang')).toHaveCount(1)
  await page.getByRole('button', { name: 'Beralih ke Mode Monitoring Pengurus' }).click()
  // The list has another name in each mode, so finding fifteen cards under this one proves the way
  // back.
  await expect(cards(page, 'Santri Izin Pulang')).toHaveCount(15)
})
