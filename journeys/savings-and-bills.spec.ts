/*
 * Reads a family's savings and bills in the guardian's portal. Both tests load a list of sixteen
 * in two steps, narrow it, and then go as far towards a payment as the screens allow. In the
 * savings test the filter is set before the child changes, because it has to survive that change,
 * and the top-up that follows is for the daughter. The bills test ends by cutting the network and
 * giving it back, with a search still in place.
 */
import type { Page } from '@playwright/test'
import { goOffline, patiently } from './everyday'
import { expect, test } from './fixtures'

async function openSection(page: Page, name: string) {
  await page.getByRole('button', { name: 'Menu Portal Santri' }).click()
  await page.getByRole('dialog').getByRole('button', { name }).click()
}

/**
 * A string must be the whole name, so 'Tutup' finds no longer label that contains it. A pattern
 * may match a part, which suits buttons whose names end in changing figures.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' })
const records = (page: Page, name: string) => page.getByRole('list', { name }).getByRole('listitem')
const sheet = (page: Page, name: string) => page.getByRole('dialog', { name })

/**
 * Works only on pages that show the picker as a combobox, and does not wait for the new child's
 * data. The caller has to do that.
 */
async function changeTo(page: Page, child: string) {
  await page.getByRole('combobox', { name: 'Pilih Anak' }).click()
  await page.getByRole('option', { name: child }).click()
}

test('a father looks at what his children have saved, and wants to add something', async ({
  page,
  signIn,
}) => {
  await signIn('wali')
  await openSection(page, 'Tabungan')
  const mutations = records(page, 'Riwayat Mutasi')
  await expect(mutations).toHaveCount(15, patiently)
  // The first step brings 15 of 16, which leaves the 1 named on the button below.
  await expect(page.getByText('Menampilkan 15 dari 16 mutasi')).toBeVisible()
  await button(page, 'Muat Lebih Banyak (1 tersisa)').click()
  await expect(mutations).toHaveCount(16)
  await expect(page.getByText('Semua 16 mutasi telah ditampilkan')).toBeVisible()

  await button(page, /^Total Masuk/).click()
  // The filter counts over everything loaded: 5 in and 11 out make the 16 from before.
  await expect(mutations).toHaveCount(5)
  await expect(page.getByText('Menampilkan 5 dari 5 mutasi (total 16)')).toBeVisible()
  await expect(button(page, /^Total Masuk/)).toContainText('Total Masuk (5)Rp 750.000')
  await expect(button(page, /^Total Keluar/)).toContainText('Total Keluar (11)Rp 565.000')

  // What he looks for stays the same for his daughter.
  await changeTo(page, 'Aisyah Putri')
  await expect(page.getByText('77240002')).toBeVisible(patiently)
  // The keyboard goes on from here, not from the top of the page.
  await expect(page.getByRole('main')).toBeFocused()
  // Still 5 and not 15, so the filter was carried over to the other child.
  await expect(mutations).toHaveCount(5)
  await button(page, '7 Hari').click()
  // Takes a single match, so the click also fails if the seven days hold more than one entry.
  await mutations.getByRole('button').click()
  await expect(sheet(page, 'Detail Transaksi')).toContainText('Nominal+ Rp 200.000')
  await button(page, 'Tutup').click()

  await button(page, 'Top Up').click()
  const topUp = sheet(page, 'Top Up Tabungan')
  // Pressed three times below: with no amount, with one too small, and with one that is enough.
  // The sheet must stay open after the first two.
  const transfer = topUp.getByRole('button', { name: /^Transfer Bank/ })
  await transfer.click()
  await expect(topUp).toContainText('Masukkan nominal setoran')
  // One rupiah below the minimum. The 10000 that follows is the minimum itself and must be
  // accepted.
  await topUp.getByLabel('Nominal Setoran (Rp)').fill('9999')
  await transfer.click()
  await expect(topUp).toContainText('Nominal setoran minimal Rp 10.000')
  await topUp.getByLabel('Nominal Setoran (Rp)').fill('10000')
  await transfer.click()
  const instructions = sheet(page, 'Instruksi Pembayaran')
  await expect(instructions).toContainText('Rp 10.000')
  // The instructions have to name the daughter, who was chosen after the page was opened for her
  // brother.
  await expect(instructions).toContainText('SantriAisyah Putri')
  await button(page, 'Saya Sudah Bayar').click()
  await expect(instructions).toBeHidden()
  await expect(page.getByRole('region', { name: 'Rekening tabungan' })).toContainText('Rp 185.000')

  // All families pay with the same QRIS code: unless he tells the treasurer, nobody knows whose money it is.
  await button(page, 'Top Up').click()
  // The amount is entered again, as this is a new top-up.
  await topUp.getByLabel('Nominal Setoran (Rp)').fill('10000')
  await topUp.getByRole('button', { name: /^QRIS/ }).click()
  await expect(instructions).toContainText('Kirim bukti pembayaran serta nama dan NIS santri')
})

test('a father looks what is still to be paid', async ({ page, context, signIn }) => {
  await signIn('wali')
  await openSection(page, 'Tagihan Murid')
  const bills = records(page, 'Daftar Tagihan')
  await expect(bills).toHaveCount(15, patiently)
  await button(page, 'Muat Lebih Banyak (1 tersisa)').click()
  await expect(bills).toHaveCount(16)

  await button(page, /^Cicilan/).click()
  await expect(bills).toHaveCount(1)
  await expect(bills).toContainText('Sisa TagihanRp 300.000')
  // The summary keeps counting all bills while the list shows one: 1 unpaid, 1 in instalments and
  // 14 paid make 16.
  for (const count of ['Belum Lunas1', 'Cicilan1', 'Lunas14'])
    await expect(page.getByRole('region', { name: 'Ringkasan Tagihan' })).toContainText(count)

  // Nothing can be paid here yet, and nothing is sent.
  await bills.getByRole('button', { name: /^Syahriyah/ }).click()
  await sheet(page, 'Syahriyah').getByRole('button', { name: 'Bayar' }).click()
  const methods = sheet(page, 'Pilihan Pembayaran')
  await expect(methods).toContainText('Tagihan: Syahriyah (Rp 300.000)')
  // More than one button in this sheet can match 'Tutup', and a click on several matches would
  // fail, so the last is taken.
  await methods.getByRole('button', { name: 'Tutup' }).last().click()
  await expect(methods).toBeHidden()

  await page.getByRole('tab', { name: 'Riwayat Bayar (8)' }).click()
  // Narrows the eight payments to one. The search is left in place, so the same single row can be
  // looked for after the network is gone.
  await page.getByPlaceholder('Cari nomor kuitansi atau metode bayar...').fill('tunai')
  await expect(records(page, 'Riwayat Bayar')).toHaveCount(1)

  // In a dead spot the last figures stay, and say how old they are.
  await goOffline(page)
  await button(page, 'Muat ulang').press('Enter')
  await expect(page.getByText('Data terbaru belum dapat dimuat.')).toBeVisible(patiently)
  // The failed reload must neither empty the list nor drop the search.
  await expect(records(page, 'Riwayat Bayar')).toHaveCount(1)
  await context.setOffline(false)
  // Nothing is pressed this time: the app has to fetch again by itself once the network is back.
  await expect(page.getByText('Data terbaru belum dapat dimuat.')).toBeHidden(patiently)
})
