import type { BrowserContext, Page } from '@playwright/test'
import { expect, type School, test } from './fixtures'

/** A whole exchange with the school takes its time on a busy machine. */
const patiently = { timeout: 30_000 }
const isSynced = (page: Page) => expect(page.getByText(/^Data sinkron/)).toBeVisible(patiently)

async function openDesk(page: Page) {
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByText('Reader terhubung')).toBeVisible()
}

async function scan(page: Page, card: string) {
  await page.keyboard.type(card)
  await page.keyboard.press('Enter')
}

const ahmad = '1446253060'
const aisyah = '2864434397'

/** Which students the school has heard of, each as often as it was sent. */
async function heardOf(school: School) {
  const bodies = (await school.received('absensi/sync')).map(({ body }) => body)
  return (bodies as { absensiList: { siswaId: string }[] }[]).flatMap(({ absensiList }) =>
    absensiList.map(({ siswaId }) => siswaId),
  )
}

/** The browser itself, which wakes the service worker while no page is open. */
async function browserOf(context: BrowserContext, { address }: School) {
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  const registrationId = new Promise<string>(resolve =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [known] }) => {
      if (known) resolve(known.registrationId)
    }),
  )
  await devtools.send('ServiceWorker.enable')
  const to = { origin: address, registrationId: await registrationId }
  return {
    devtools,
    wakeOnce: () =>
      devtools.send('ServiceWorker.dispatchSyncEvent', { ...to, tag: 'ordana-upload-once', lastChance: false }),
    wakeNowAndThen: () =>
      devtools.send('ServiceWorker.dispatchPeriodicSyncEvent', { ...to, tag: 'ordana-periodic-sync' }),
  }
}

for (const wake of ['wakeOnce', 'wakeNowAndThen'] as const) {
  test(`closed ${wake}`, async ({ page, context, school, signIn }) => {
    await signIn('guru')
    await isSynced(page)
    await openDesk(page)
    const browser = await browserOf(context, school)
    await page.bringToFront()
    const sw = context.serviceWorkers()[0]!
    console.log('workers', context.serviceWorkers().length)
    await sw.evaluate(() => { const w = globalThis as any; w.lines = []; for (const k of ['debug','info','warn','error','log'] as const) { const old = console[k]; console[k] = (...a: unknown[]) => { w.lines.push(a.map(String).join(' ')); old(...a) } } ; w.addEventListener('sync', () => w.lines.push('SYNC')) ; w.addEventListener('periodicsync', () => w.lines.push('PSYNC'))})
    context.on('console', m => console.log('C', m.text()))
    await context.setOffline(true)
    await scan(page, ahmad)
    await expect(page.getByText('1 menunggu dikirim')).toBeVisible()
    await page.close()
    await context.setOffline(false)
    console.log('before', await heardOf(school))
    await browser[wake]()
    await new Promise(r => setTimeout(r, 8000))
    console.log(await sw.evaluate(() => [navigator.onLine, (globalThis as any).lines]))
    await expect.poll(() => heardOf(school), patiently).toEqual(['siswa-1'])
  })
}
