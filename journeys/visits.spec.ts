import type { Locator, Page } from '@playwright/test'
import { createFamilies, fatherCard } from '../school/data/families'
import { createStudents } from '../school/data/students'
import { cards, isSynced, openMenu, scan } from './everyday'
import { expect, type School, test } from './fixtures'

/**
 * Only buttons that can be tapped now. Hidden tabs have buttons with the same names, and what has just opened takes
 * no taps yet: while a click is tried again, the page scrolls, and that changes the tab.
 */
const buttons = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).and(page.locator(':not([inert] *)'))
const button = (page: Page, name: string) =>
  buttons(page, name).and(page.locator('[role=tabpanel] *, [role=dialog] *'))
const child = (page: Page, name: string) => buttons(page, new RegExp(`^${name}`))
const openVisits = async (page: Page) => {
  await isSynced(page)
  await openMenu(page, 'Kunjungan Wali', 'Kunjungan Wali Santri')
}
const sent = async (school: School, method: string, path = 'visitor-logs') =>
  (await school.received('visitor-logs')).filter(each => each.method === method && each.path === path)

/** The application knows a reader, and a pause in the typing, by the pace, which a busy machine would not keep up. */
const typeQuickly = (field: Locator, ...keys: string[]) =>
  field.evaluate((written: HTMLElement, keys) => {
    written.focus()
    for (const key of keys) {
      const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
      if (written.dispatchEvent(press))
        document.execCommand('insertText', false, key === 'Enter' ? '\n' : key)
    }
  }, keys)

/** How long the sounds were that have been played, in seconds. */
const heard = (page: Page) => page.evaluate(() => Reflect.get(window, 'heard') as number[])

test('Sunday at the gate: a father’s card, his daughter is called, and the next family finds a free desk', async ({
  context,
  page,
  school,
  signIn,
}) => {
  await context.addInitScript(() => {
    const heard: number[] = []
    const start = AudioBufferSourceNode.prototype.start
    AudioBufferSourceNode.prototype.start = function () {
      heard.push(this.buffer?.duration ?? 0)
      start.call(this)
    }
    Object.assign(window, { heard })
  })
  const families = createFamilies(createStudents(60, 1, '2026-03-03'), 14)
  await signIn('satpam')
  await openVisits(page)

  await scan(page, fatherCard)
  await expect(page.getByText('Bambang Fauzan')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Pilih Santri yang Dikunjungi (2)' })).toBeVisible()
  await expect(button(page, 'Panggil Santri')).toBeDisabled()
  await child(page, 'Aisyah Putri').click()
  const notes = page.getByLabel('Catatan kunjungan (opsional)')
  await notes.pressSequentially('Membawa obat')
  // The next family is in a hurry.
  await typeQuickly(notes, ...(families[3]?.cards.ayah ?? ''), 'Enter')
  await expect(notes).toHaveValue('Membawa obat')
  await expect(page.getByText('Bambang Fauzan')).toBeVisible()
  await button(page, 'Panggil Santri').click()
  await expect(page.getByRole('heading', { name: 'Kunjungan & Panggilan Tercatat' })).toBeVisible()
  await expect.poll(() => heard(page)).toContain(0.9)
  expect(await sent(school, 'POST')).toMatchObject([
    { body: { waliId: 'wali-1', siswaId: 'siswa-2', rfidUidUsed: fatherCard, notes: 'Membawa obat' } },
  ])
  await button(page, 'Selesai').click()

  await expect(button(page, 'Cek Data Wali')).toBeVisible()
  await scan(page, families[3]?.cards.ayah ?? '')
  // The history knows him too.
  const desk = page.getByRole('tabpanel', { name: 'Panggil Santri' })
  await expect(desk.getByText(families[3]?.father ?? '')).toBeVisible()
  await expect(page.getByLabel('Catatan kunjungan (opsional)')).toHaveValue('')
  await button(page, 'Batal').click()

  await page.getByLabel('Tap USB Reader atau ketik UID RFID').fill(fatherCard)
  await button(page, 'Cek Data Wali').click()
  await expect(child(page, 'Aisyah Putri')).toContainText('Sudah Dipanggil (09:0')
  await child(page, 'Aisyah Putri').click()
  await button(page, 'Panggil Ulang Suara').click()
  await expect(page.getByRole('heading', { name: 'Kunjungan & Panggilan Tercatat' })).toBeVisible()
  expect(await sent(school, 'POST')).toHaveLength(1)
  const calls = async () => (await heard(page)).filter(seconds => seconds === 0.9)
  await expect.poll(calls).toHaveLength(2)

  await page.getByRole('tab', { name: 'Riwayat' }).click()
  await expect(cards(page, 'Riwayat kunjungan').first()).toContainText('Santri: Aisyah Putri (240002)')
  await expect(cards(page, 'Riwayat kunjungan').first()).toContainText('Selesai')
})

test('a card is recorded for a family that is found by its telephone, and opens the desk', async ({
  page,
  school,
  signIn,
}) => {
  await school.reset({ students: 46 })
  const family = createFamilies(createStudents(46, 1, '2026-03-03'), 14)[29]
  if (!family) throw new Error('The school has too few families.')
  await signIn('satpam')
  await openVisits(page)
  await page.getByRole('tab', { name: 'Rekam RFID' }).click()
  for (const count of [20, 40, 45]) {
    await page.getByText(`Menampilkan ${count} dari 45 data`).scrollIntoViewIfNeeded()
  }
  await expect(button(page, 'Rekam')).toHaveCount(45)

  await page
    .getByPlaceholder('Cari wali, santri, NIS, NIK, KK, HP, UID...')
    .fill(`62${family.phone.slice(1)}`)
  await expect(button(page, 'Rekam')).toHaveCount(1)
  await button(page, 'Rekam').click()
  const sheet = page.getByRole('dialog', { name: 'Rekam RFID KTP Wali' })
  await sheet.getByLabel('UID KTP Ibu').click()
  await scan(page, '4711004711')
  await scan(page, '4711004711')
  await button(page, 'SIMPAN RFID KTP').click()
  await expect(sheet).toBeHidden()
  await expect(cards(page, 'Data wali').first()).toContainText('Ibu: 4711004711')

  await page.getByRole('tab', { name: 'Riwayat' }).click()
  await expect(cards(page, 'Riwayat kunjungan')).toHaveCount(20)
  const name = family.father.slice(0, 3)
  await typeQuickly(page.getByPlaceholder('Cari wali, santri, NIS, NIK, kamar, HP...'), ...name)
  const searches = async () => (await sent(school, 'GET')).flatMap(({ query }) => query.search || [])
  await expect.poll(async () => [...new Set(await searches())]).toEqual([name])

  await page.getByRole('tab', { name: 'Panggil Santri' }).click()
  await scan(page, '4711004711')
  await expect(page.getByText('KTP IBU')).toBeVisible()
})

test('two desks record the cards of one family, and it keeps both', async ({ context, page, signIn }) => {
  const family = createFamilies(createStudents(60, 1, '2026-03-03'), 14)[2]
  const families = (desk: Page) => desk.getByRole('list', { name: 'Data wali' })
  await signIn('satpam')
  const other = await context.newPage()
  await other.goto('/')
  for (const desk of [page, other]) {
    await openVisits(desk)
    await desk.getByRole('tab', { name: 'Rekam RFID' }).click()
    await desk.getByPlaceholder(/^Cari wali, santri, NIS, NIK, KK/).fill(family?.phone ?? '')
    await expect(families(desk)).toContainText('Ayah: Belum ada')
  }
  // Both have the family before them when the first one saves.
  for (const desk of [page, other]) await button(desk, 'Rekam').click()
  for (const [desk, parent, card] of [
    [page, 'Ayah', '4711004711'],
    [other, 'Ibu', '4711004712'],
  ] as const) {
    await desk.getByLabel(`UID KTP ${parent}`).fill(card)
    await button(desk, 'SIMPAN RFID KTP').click()
    await expect(families(desk)).toContainText(`${parent}: ${card}`)
  }
  await expect(families(other)).toContainText('Ayah: 4711004711')
})

test('a child who is called again while the school still works on the first call has one visit', async ({
  page,
  school,
  signIn,
}) => {
  await signIn('satpam')
  await openVisits(page)
  const chooseAisyah = async () => {
    await scan(page, fatherCard)
    await child(page, 'Aisyah Putri').click()
  }
  await chooseAisyah()
  // The second call comes without this note, and still means the same visit.
  await page.getByLabel('Catatan kunjungan (opsional)').fill('Membawa obat')
  await school.fault({ path: 'visitor-logs', method: 'POST', kind: 'abandoned', times: 1 })
  await button(page, 'Panggil Santri').click()
  await expect(page.getByText('Mungkin sudah berhasil. Periksa dahulu sebelum mencoba lagi.')).toBeVisible()

  await buttons(page, 'Kembali').click()
  await openVisits(page)
  await chooseAisyah()
  await button(page, 'Panggil Santri').click()
  await expect(page.getByRole('heading', { name: 'Kunjungan & Panggilan Tercatat' })).toBeVisible()
  expect(await sent(school, 'POST')).toHaveLength(2)
  await page.getByRole('tab', { name: 'Riwayat' }).click()
  await expect(cards(page, 'Riwayat kunjungan').filter({ hasText: 'Aisyah Putri' })).toHaveCount(1)
})
