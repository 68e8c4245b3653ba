import type { BrowserContext, CDPSession, Page } from '@playwright/test'
import { expect, type School } from './fixtures'

/** What many journeys do, and where they find it on the page. */

/** A whole exchange with the school takes its time on a busy machine. */
export const patiently = { timeout: 30_000 }
export const isSynced = (page: Page) => expect(page.getByText(/^Data sinkron/)).toBeVisible(patiently)
export const home = (page: Page) => page.getByRole('navigation')

/** The cards of the first two students. */
export const ahmad = '1446253060'
export const aisyah = '2864434397'

export async function openDesk(page: Page) {
  // The first synchronisation would take the first scans along.
  await isSynced(page)
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByText('Reader terhubung')).toBeVisible()
}

/** The reader types the number and presses Enter. */
export async function scan(page: Page, card: string) {
  await page.keyboard.type(card)
  await page.keyboard.press('Enter')
}

export const result = (page: Page, heading: string) => page.getByRole('dialog', { name: heading })

/** The service worker, as the browser reaches it: what it is sent arrives also when `through` is the only page. */
export async function workerOf(context: BrowserContext, page: Page, { address }: School, through = page) {
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  const devtools: CDPSession = await context.newCDPSession(through)
  const known = new Promise<string>(resolve =>
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [registration] }) => {
      if (registration) resolve(registration.registrationId)
    }),
  )
  await devtools.send('ServiceWorker.enable')
  const worker = { origin: address, registrationId: await known }
  return {
    push: (message: object) =>
      devtools.send('ServiceWorker.deliverPushMessage', { ...worker, data: JSON.stringify(message) }),
    once: () =>
      devtools.send('ServiceWorker.dispatchSyncEvent', {
        ...worker,
        tag: 'ordana-upload-once',
        lastChance: false,
      }),
    periodic: () =>
      devtools.send('ServiceWorker.dispatchPeriodicSyncEvent', { ...worker, tag: 'ordana-periodic-sync' }),
  }
}
