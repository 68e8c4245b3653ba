import type { BrowserContext, Page } from '@playwright/test'
import { expect, type School, test } from './fixtures'

/** A whole exchange with the school takes its time on a busy machine. */
const patiently = { timeout: 30_000 }
const isSynced = (page: Page) => expect(page.getByText(/^Data sinkron/)).toBeVisible(patiently)

test.describe.configure({ timeout: 90_000 })

const ahmad = '1446253060'
const aisyah = '2864434397'

async function openDesk(page: Page) {
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByText('Reader terhubung')).toBeVisible()
}

async function scan(page: Page, card: string, heading = 'ABSENSI BERHASIL') {
  await page.keyboard.type(card)
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog', { name: heading })).toBeVisible()
}

/** The students whose attendance has reached the school, each as often as it was sent. */
async function heardOf(school: School): Promise<string[]> {
  const requests = await school.received('absensi/sync')
  return requests.flatMap(({ body }) =>
    (body as { absensiList: { siswaId: string }[] }).absensiList.map(({ siswaId }) => siswaId),
  )
}

/** Wakes the service worker as the browser does, also when no page is open. */
async function alarmOf(context: BrowserContext, page: Page, { address }: School) {
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  const devtools = await context.newCDPSession(await context.newPage())
  await page.bringToFront()
  const registrationId = new Promise<string>(resolve =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [known] }) => {
      if (known) resolve(known.registrationId)
    }),
  )
  await devtools.send('ServiceWorker.enable')
  const worker = { origin: address, registrationId: await registrationId }
  return {
    once: () =>
      devtools.send('ServiceWorker.dispatchSyncEvent', {
        ...{ ...worker, tag: 'ordana-upload-once', lastChance: false },
      }),
    periodic: () =>
      devtools.send('ServiceWorker.dispatchPeriodicSyncEvent', { ...worker, tag: 'ordana-periodic-sync' }),
  }
}

for (const [alarm, news] of [
  ['once', 0],
  ['periodic', 1],
] as const) {
  test(`a closed tablet sends what it holds (${alarm})`, async ({ page, context, school, signIn }) => {
    await signIn('guru')
    await isSynced(page)
    const wake = await alarmOf(context, page, school)
    await openDesk(page)
    await context.setOffline(true)
    await scan(page, ahmad)
    await page.close()
    const before = (await school.received('sync/download')).length
    expect(await heardOf(school)).toEqual([])

    await context.setOffline(false)
    await wake[alarm]()
    await expect.poll(() => heardOf(school), patiently).toEqual(['siswa-1'])
    await expect
      .poll(async () => (await school.received('sync/download')).length, patiently)
      .toBe(before + news)
  })
}

test('two tabs send a scan once, and one that dies while it sends loses nothing', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('guru')
  await isSynced(page)
  const other = await context.newPage()
  await other.goto('/')
  await isSynced(other)
  await page.bringToFront()
  await openDesk(page)
  await context.setOffline(true)
  await scan(page, ahmad)
  await expect(other.getByText('1 data offline belum tersinkron')).toBeVisible()
  await context.setOffline(false)
  await Promise.all([isSynced(page), isSynced(other)])
  expect(await heardOf(school)).toEqual(['siswa-1'])

  await school.post('faults', { path: 'absensi/sync', kind: 'late', delayMs: 20_000 })
  await scan(page, aisyah)
  await page.clock.runFor(20_000)
  await expect.poll(() => heardOf(school)).toEqual(['siswa-1', 'siswa-2'])
  await page.close()
  // The browser takes a moment to free what the closed tab held: then the next minute's turn sends it.
  const aMinuteLater = async () => {
    await other.clock.runFor(60_000)
    return heardOf(school)
  }
  await expect.poll(aMinuteLater, patiently).toEqual(['siswa-1', 'siswa-2', 'siswa-2'])
  await isSynced(other)
})

test('a tablet without space says so, and keeps what it has', async ({ page, context, school, signIn }) => {
  const devtools = await context.newCDPSession(page)
  const limit = (quotaSize?: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin: school.address, quotaSize })
  await limit(60_000_000)
  await signIn('guru')
  await isSynced(page)
  await openDesk(page)
  await context.setOffline(true)
  await scan(page, ahmad)

  await limit(1)
  await page.evaluate(noticeLimit)
  await scan(page, aisyah, 'GAGAL DISIMPAN')
  await context.setOffline(false)
  await page.getByRole('button', { name: 'Sync Sekarang' }).click()
  await expect(page.getByRole('alert')).toContainText('Penyimpanan perangkat penuh', patiently)

  await limit()
  await page.getByRole('button', { name: 'Coba Lagi' }).click()
  await isSynced(page)
  await expect(page.getByText('Semua terkirim')).toBeVisible()
  expect(new Set(await heardOf(school))).toEqual(new Set(['siswa-1']))
})

/** The browser looks at the free space now and then only, and whenever something is too large. */
async function noticeLimit() {
  const opening = indexedDB.open('too-large')
  opening.onupgradeneeded = () => opening.result.createObjectStore('files', { autoIncrement: true })
  await new Promise(resolve => {
    opening.onsuccess = resolve
    opening.onerror = resolve
  })
  const writing = opening.result.transaction('files', 'readwrite')
  writing.objectStore('files').add(new Uint8Array(70_000_000))
  await new Promise(resolve => {
    writing.onabort = resolve
  })
}
