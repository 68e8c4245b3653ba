import type { Page } from '@playwright/test'
import {
  ahmad,
  aisyah,
  goOffline,
  isSynced,
  lastResult,
  minutesLater,
  openDesk,
  patiently,
  scan,
  workerOf,
} from './everyday'
import { expect, type School, test } from './fixtures'

async function scanAndSee(page: Page, card: string, outcome: RegExp) {
  await scan(page, card)
  await expect(lastResult(page)).toContainText(outcome)
}

/** The students whose attendance has reached the school, each as often as it was sent. */
async function heardOf(school: School): Promise<string[]> {
  const requests = await school.received('absensi/sync')
  return requests.flatMap(({ body }) =>
    (body as { absensiList: { siswaId: string }[] }).absensiList.map(({ siswaId }) => siswaId),
  )
}

for (const [alarm, news] of [
  ['once', 0],
  ['periodic', 1],
] as const) {
  test(`a closed tablet sends what it holds (${alarm})`, async ({ page, context, school, signIn }) => {
    await signIn('guru')
    await isSynced(page)
    // The browser is reached through a page of its own: the tablet's will be closed.
    const worker = await workerOf(context, page, school, await context.newPage())
    await page.bringToFront()
    await openDesk(page)
    await goOffline(page)
    await scanAndSee(page, ahmad, /HADIR.*Ahmad Fauzan/)
    await page.close()
    const before = (await school.received('sync/download')).length
    expect(await heardOf(school)).toEqual([])

    await context.setOffline(false)
    // The browser would wake the worker only with a network, which the worker notices a moment later than the page.
    const hasNetwork = () => context.serviceWorkers()[0]?.evaluate(() => navigator.onLine)
    await expect.poll(hasNetwork).toBe(true)
    await worker[alarm]()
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
  await goOffline(page)
  await scanAndSee(page, ahmad, /HADIR.*Ahmad Fauzan/)
  await expect(other.getByText('1 data offline belum tersinkron')).toBeVisible()
  await context.setOffline(false)
  await Promise.all([isSynced(page), isSynced(other)])
  expect(await heardOf(school)).toEqual(['siswa-1'])

  await school.fault({ path: 'absensi/sync', kind: 'abandoned', times: 1, delayMs: 600_000 })
  await scanAndSee(page, aisyah, /HADIR.*Aisyah Putri/)
  await page.clock.runFor(20_000)
  await expect.poll(() => heardOf(school)).toEqual(['siswa-1', 'siswa-2'])
  await page.close()
  // The browser takes a moment to release the closed tab's lock. The next run, a minute later, sends the scan.
  await minutesLater(other, () =>
    expect.poll(async () => (await heardOf(school)).slice(2)).toContain('siswa-2'),
  )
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
  await goOffline(page)
  await scanAndSee(page, ahmad, /HADIR.*Ahmad Fauzan/)

  await limit(1)
  await page.evaluate(noticeLimit)
  await scanAndSee(page, aisyah, /GAGAL DISIMPAN.*Aisyah Putri/)
  await context.setOffline(false)
  await page.getByRole('button', { name: 'Sync Sekarang' }).click()
  await expect(page.getByRole('alert')).toContainText('Penyimpanan perangkat penuh', patiently)

  await limit()
  // The tablet may also have sent the record by itself meanwhile.
  await page.getByRole('button', { name: 'Sinkronkan Absensi' }).click()
  await isSynced(page)
  await expect(page.getByText('Semua terkirim')).toBeVisible()
  expect(new Set(await heardOf(school))).toEqual(new Set(['siswa-1']))
})

/** The browser measures the free space only now and then, and when something is too large for it. */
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
