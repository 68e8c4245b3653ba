/*
 * Follows a session to its end and through its renewal, with two pages and a background worker
 * sharing one browser context. The tests move the clock, let the school fixture refuse requests,
 * and wake a page with a visibilitychange event. keptOn looks into the browser's databases and
 * caches, and is called before and after signing out to compare what is left.
 */
import type { Page } from '@playwright/test'
import { home, isSynced, patiently, workerOf } from './everyday'
import { expect, test } from './fixtures'

const signInButton = (page: Page) => page.getByRole('button', { name: 'Masuk', exact: true })

/**
 * The new page belongs to the same context and shares its storage, so it must reach home without
 * signing in.
 */
async function openSecondPage(page: Page) {
  const other = await page.context().newPage()
  await other.goto('/')
  await expect(home(other)).toBeVisible(patiently)
  return other
}

const openProfile = (page: Page) => page.getByRole('button', { name: 'Profil', exact: true }).click()
const askToLeave = (page: Page) => page.getByRole('button', { name: 'Keluar dari Akun' }).click()
/**
 * The search stays inside the dialog because the name matches in part, and 'Keluar' would also
 * find 'Keluar dari Akun'.
 */
const leave = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Keluar' }).click()

/** Shows this page again, upon which the application checks the session. */
const comeBackTo = (page: Page) =>
  page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))

test('a guard hands the tablet on, and nothing of his is left on it', async ({ page, signIn }) => {
  await signIn('satpam')
  await isSynced(page)
  await openProfile(page)
  // Waits until something personal is stored. Otherwise the empty list after signing out would
  // prove nothing.
  await expect
    .poll(() => keptOn(page))
    .toMatchObject({ personal: expect.arrayContaining(['profile_kpi_cache_user-satpam']) })
  const before = await keptOn(page)
  expect(before).toMatchObject({ secrets: 3, NotificationModel: 3, SantriModel: 80 })
  expect(before.MobileMenuConfigModel).toBeGreaterThan(0)

  // The second page has its own dialog open when the first one signs out, and must drop it as well
  // as the session.
  const other = await openSecondPage(page)
  await openProfile(other)
  await askToLeave(other)
  await expect(other.getByRole('dialog')).toBeVisible()

  await askToLeave(page)
  await leave(page)
  await expect(signInButton(page)).toBeVisible(patiently)
  await expect(signInButton(other)).toBeVisible()
  await expect(other.getByRole('dialog')).toBeHidden()
  // The list of students stays at 80 records, while secrets, notifications, menu settings and
  // personal entries must be gone.
  expect(await keptOn(page)).toEqual({
    secrets: 0,
    NotificationModel: 0,
    MobileMenuConfigModel: 0,
    personal: [],
    SantriModel: 80,
  })
})

test('both pages and the sync in the background renew the session at once, and all stay in', async ({
  page,
  context,
  school,
  signIn,
}) => {
  await signIn('guru')
  await isSynced(page)
  const other = await openSecondPage(page)
  const worker = await workerOf(context, other, school)
  const refusals = { kind: 'refused', status: 401 } as const
  // The refusals are set up before anybody wakes: two for the pages' session check and one for the
  // worker's download. The late refresh leaves time for all three to want a renewal together.
  await school.fault({ path: 'auth/me', times: 2, ...refusals })
  await school.fault({ path: 'sync/download', times: 1, ...refusals })
  await school.fault({ path: 'auth/refresh', kind: 'late', times: 1 })
  const before = (await school.received('sync/download')).length

  await page.context().clock.setSystemTime('2026-03-03T10:00:00+07:00')
  await Promise.all([comeBackTo(page), comeBackTo(other), worker.periodic()])
  await expect
    .poll(async () => (await school.received('sync/download')).length, patiently)
    .toBeGreaterThanOrEqual(before + 2)
  const spent = (await school.received('auth/refresh')).map(
    ({ body }) => (body as { refreshToken: string }).refreshToken,
  )
  // A refresh token may be spent only once. If one had been sent twice, as in [a, a], the set
  // would shrink to [a] and the comparison would fail.
  expect(spent).toEqual([...new Set(spent)])
  await page.reload()
  await expect(home(page)).toBeVisible()
  await expect(home(other)).toBeVisible()
})

test('the office has closed an account: every page ends at the sign-in', async ({ page, school, signIn }) => {
  await signIn('guru')
  await isSynced(page)
  const other = await openSecondPage(page)
  await school.fault({ path: 'auth', kind: 'refused', status: 401, times: 10 })
  await page.context().clock.setSystemTime('2026-03-03T10:00:00+07:00')
  // Only this page is woken. The other one must reach the sign-in by itself, with the same
  // message.
  await comeBackTo(page)
  await expect(signInButton(page)).toBeVisible(patiently)
  await expect(signInButton(other)).toBeVisible()
  const ended = 'Sesi Anda telah berakhir. Silakan masuk kembali.'
  for (const each of [page, other]) await expect(each.getByRole('alert')).toHaveText(ended)
})

/** How much the browser keeps, and under which names it keeps what was fetched for one person. */
function keptOn(page: Page) {
  return page.evaluate(async () => {
    // Turns an IndexedDB request into a promise, so that a failed request rejects instead of
    // hanging.
    const ask = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result)
        request.onerror = () => reject(request.error)
      })
    const keysIn = async (database: string, store: string) => {
      const db = await ask(indexedDB.open(database))
      const keys = await ask(db.transaction(store).objectStore(store).getAllKeys())
      // An open connection would block a later upgrade or deletion of the database by the
      // application.
      db.close()
      return keys
    }
    const records = async (store: string) => (await keysIn('ordana_mobile', store)).length
    const preferences = (await keysIn('ordana_device', 'preferences')).map(String)
    const cached = (
      await Promise.all((await caches.keys()).map(async name => (await caches.open(name)).keys()))
    ).flat()
    // Secrets and records are only counted. Personal entries are listed by name: preferences that
    // match the pattern, and cached responses whose address contains /api/, which leaves out other
    // cached files.
    return {
      secrets: (await keysIn('ordana_device', 'secrets')).length,
      NotificationModel: await records('NotificationModel'),
      MobileMenuConfigModel: await records('MobileMenuConfigModel'),
      SantriModel: await records('SantriModel'),
      personal: [
        ...preferences.filter(key => /_cache|last_synced|dashboard_stats/.test(key)),
        ...cached.map(({ url }) => url).filter(url => url.includes('/api/')),
      ],
    }
  })
}
