import type { CDPSession, Page } from '@playwright/test'
import { createStudents } from '../school/data/students'
import { openDesk, scan } from './everyday'
import { expect, test } from './fixtures'

const ROOM = 30_000_000

test('a tablet that photos have filled to the brim still takes attendance', async ({
  context,
  page,
  school,
  signIn,
}) => {
  const devtools = await context.newCDPSession(page)
  const giveRoom = (quotaSize: number) =>
    devtools.send('Storage.overrideQuotaForOrigin', { origin: school.address, quotaSize })
  await giveRoom(ROOM)
  // Photos from a camera are larger than the drawings of the demo school.
  await context.route('**/uploads/foto/**', async route => {
    const drawing = await (await route.fetch()).body()
    await route.fulfill({ contentType: 'image/png', body: Buffer.concat([drawing, Buffer.alloc(1_500_000)]) })
  })
  const students = createStudents(60, 1, '2026-03-03')
  const lastResult = page.getByRole('region', { name: 'Hasil terakhir' })
  const attend = async (first: number, last: number) => {
    for (const { card, name } of students.slice(first, last)) {
      await scan(page, card)
      await expect(lastResult).toContainText(name)
      await expect(lastResult).toContainText('HADIR')
    }
  }

  await signIn('guru')
  await openDesk(page)
  await attend(0, 2)
  await expect.poll(() => usage(devtools, school.address)).toBeGreaterThan(5_000_000)
  await giveRoom(await usage(devtools, school.address))
  expect(await store(page, ROOM)).toBe('QuotaExceededError')

  await attend(2, 4)
  await expect(page.getByText('4 santri')).toBeVisible()
})

const usage = async (devtools: CDPSession, origin: string) =>
  (await devtools.send('Storage.getUsageAndQuota', { origin })).usage

/** The browser measures the free space again only when somebody needs more than it remembers. */
function store(page: Page, bytes: number) {
  return page.evaluate(
    size =>
      new Promise(resolve => {
        const opening = indexedDB.open('large')
        opening.onupgradeneeded = () => opening.result.createObjectStore('files', { autoIncrement: true })
        opening.onsuccess = () => {
          const writing = opening.result.transaction('files', 'readwrite')
          writing.oncomplete = () => resolve('stored')
          writing.onabort = () => resolve(writing.error?.name)
          writing.objectStore('files').add(new Uint8Array(size))
        }
      }),
    bytes,
  )
}
