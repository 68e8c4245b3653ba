import { AxeBuilder } from '@axe-core/playwright'
import type { BrowserContext, CDPSession, Page } from '@playwright/test'
import { expect, type School } from './fixtures'

/** What many journeys do, and where they find it on the page. */

/** A whole exchange with the school takes its time on a busy machine. */
export const patiently = { timeout: 30_000 }
export const isSynced = (page: Page) => expect(page.getByText(/^Data sinkron/)).toBeVisible(patiently)
export const home = (page: Page) => page.getByRole('navigation')

/** Waits for a message at the edge of the screen. It may have closed again by now. */
export const isTold = (page: Page, words: string, patience = {}) =>
  expect
    .poll(() => page.evaluate(() => (Reflect.get(window, 'told') as string[]).join('\n')), patience)
    .toContain(words)

/**
 * Waits for something that the application does once a minute. It may take a second minute, because nobody sees when
 * the page begins to wait.
 */
export const minutesLater = (page: Page, isThere: () => Promise<void>) =>
  expect(async () => {
    await page.clock.runFor(60_000)
    await isThere()
  }).toPass({ intervals: [100] })

/** Stops the clock, so that what closes by itself stays while it is checked. */
export async function stopClock(page: Page) {
  // A clock can only be stopped at a time to come, also on a machine that is slow to stop it.
  const soon = await page.evaluate(() => Date.now() + 10_000)
  await page.clock.pauseAt(soon)
}

/** Cuts the network once the service worker has stored the code of every screen. */
export async function goOffline(page: Page) {
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  await page.context().setOffline(true)
}

/** The screen may have a longer title than its menu. */
export async function openMenu(page: Page, name: string | RegExp, title = name) {
  await page.getByRole('button', { name: 'Lihat Semua Menu' }).click()
  await page.getByRole('dialog').getByRole('button', { name }).click()
  await expect(page.getByRole('heading', { name: title, level: 1 })).toBeVisible()
}

export const cards = (page: Page, list: string) =>
  page.getByRole('list', { name: list }).getByRole('listitem')

export async function search(page: Page, text: string) {
  const field = page.getByPlaceholder('Cari santri / NIS...')
  await field.fill(text)
  await field.press('Enter')
}

/** Chooses one thing in the filter sheet of a list. */
export async function filterBy(page: Page, choice: string) {
  await page.getByRole('button', { name: /^Filter/ }).click()
  await page.getByRole('dialog').getByRole('button', { name: choice, exact: true }).click()
  await page.getByRole('button', { name: 'Terapkan Filter' }).click()
}

export async function signOut(page: Page) {
  await page.getByRole('button', { name: 'Profil', exact: true }).click()
  await page.getByRole('button', { name: 'Keluar dari Akun' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Keluar' }).click()
  await expect(page.getByRole('button', { name: 'Masuk', exact: true })).toBeVisible(patiently)
}

/** The cards of the first two students. */
export const ahmad = '1446253060'
export const aisyah = '2864434397'

export async function openDesk(page: Page) {
  // The first synchronisation would otherwise send the first scans at once.
  await isSynced(page)
  await page.getByRole('button', { name: /^Absensi Kegiatan/ }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.getByRole('button', { name: 'Konfirmasi' }).click()
  await expect(page.getByText('Reader terhubung')).toBeVisible()
  // While the dialog is closing, its password field would take the digits of a card.
  await expect(page.getByRole('dialog')).toBeHidden()
}

/** Types the number and Enter as fast as a reader does: a pause would end the number for the desk. */
export async function scan(page: Page, card: string) {
  await Promise.all([...card, 'Enter'].map(key => page.keyboard.press(key)))
}

/** Stays until the next one, while the large result closes after two seconds. */
export const lastResult = (page: Page) => page.getByRole('region', { name: 'Hasil terakhir' })

/** Sends events to the service worker as the browser does. They arrive even when `through` is the only open page. */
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

/** Taps a notification in the status bar as soon as it is there. */
export const tapNotification = (context: BrowserContext, title: string) =>
  expect
    .poll(() =>
      context.serviceWorkers()[0]?.evaluate(async tapped => {
        const phone = globalThis as unknown as ServiceWorkerGlobalScope
        const shown = await phone.navigator.locks.request('status-bar', () =>
          phone.registration.getNotifications(),
        )
        const notification = shown.find(each => each.title === tapped)
        if (notification) phone.dispatchEvent(new NotificationEvent('notificationclick', { notification }))
        return notification !== undefined
      }, title),
    )
    .toBe(true)

/**
 * Checks what a screen reader needs of everything on the screen: one main content to begin with, names for controls
 * and pictures, roles that fit, and messages that are heard over a dialog.
 */
export async function isReadOut(page: Page) {
  await expect(page.locator('main:visible')).toHaveCount(1)
  const messages = page
    .getByRole('status', { includeHidden: true })
    .or(page.getByRole('alert', { includeHidden: true }))
  const unheard = await messages.evaluateAll(all =>
    all
      .filter(message => {
        const words = document.createRange()
        words.selectNodeContents(message)
        const { x, y, width, height } = words.getBoundingClientRect()
        const isSeen = width > 0 && message.contains(document.elementFromPoint(x + width / 2, y + height / 2))
        return isSeen && message.closest('[aria-hidden="true"]')
      })
      .map(message => message.textContent),
  )
  expect(unheard).toEqual([])
  // The following check uses timers, and a journey may have stopped the clock to keep a message on the screen.
  await page.clock.resume()
  const rules = ['cat.name-role-value', 'cat.aria', 'cat.forms', 'cat.text-alternatives']
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().withTags(rules).analyze()
  expect(violations.map(({ help, nodes }) => [help, ...nodes.map(({ html }) => html)])).toEqual([])
}
