/*
 * Plays whole update checks in a browser, from checkAndPrompt to the dialog and the person's
 * answer, with fetch replaced by prepared responses. A check settles only after its dialog has
 * closed, so the tests start it, answer the dialog and then await it. Where the dialog stays open
 * to the end, the check is not awaited.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { scriptedHost } from '@/platform/host'
import { overlaysProvider } from '@/ui/overlays'
import { renderInApp } from '@/ui/testing'
import { checkAndPrompt } from '.'

/**
 * Neither throttled nor by hand: it always asks the sources, but stays silent when there is
 * nothing to offer.
 */
const atStart = { manual: false, throttled: false }
const onReturn = { manual: false, throttled: true }
const byHand = { manual: true, throttled: false }
/**
 * One build above the installed 30. The blank notes should leave out their section.
 */
const newer = { versionName: '1.0.6', buildNumber: 31, sizeMb: '12.5 MB', releaseNotes: ' ' }

/** What the three places that may know the newest version answer, one after another. */
function answerWith(...answers: Response[]) {
  const asked: URL[] = []
  vi.stubGlobal('fetch', async (url: URL) => {
    asked.push(url)
    // The answers go round in a circle, so a single one serves every request. Each is cloned
    // because the body of a response can be read only once.
    return answers[(asked.length - 1) % answers.length]?.clone()
  })
  // The caller holds the same array that later requests are added to.
  return asked
}

afterEach(() => vi.unstubAllGlobals())

const updateButton = page.getByRole('button', { name: 'Update' })

test('the next source is asked when one has no useful answer', async () => {
  const { container } = await renderInApp(null)
  // A missing page and a list in place of an object are both passed over, and the third answer is
  // used.
  const asked = answerWith(new Response('', { status: 404 }), Response.json([]), Response.json(newer))
  void checkAndPrompt(container, atStart)
  await expect.element(page.getByText('v1.0.6 (Build 31)')).toBeVisible()
  await expect.element(page.getByText('± 12.5 MB')).toBeVisible()
  await expect.element(page.getByText('Catatan Pembaruan:')).not.toBeInTheDocument()
  expect(asked).toHaveLength(3)
  // One moment is taken for the whole check, so the three addresses carry the same "t".
  expect(new Set(asked.map(url => url.searchParams.get('t'))).size).toBe(1)
})

test('"Tutup" leaves people alone until the next start', async () => {
  const { container } = await renderInApp(null)
  const asked = answerWith(Response.json(newer))
  const check = checkAndPrompt(container, atStart)
  await page.getByRole('button', { name: 'Tutup' }).click()
  await check
  await checkAndPrompt(container, onReturn)
  // The second check ended before any request. It came within 30 minutes of the first and also
  // within the pause that "Tutup" began.
  expect(asked).toHaveLength(1)
})

test('an update that must be installed comes back after the back gesture, and locks nobody out', async () => {
  const { container, device } = await renderInApp(null)
  answerWith(Response.json({ ...newer, required: true }))
  const check = checkAndPrompt(container, atStart)
  await expect.element(page.getByText('Wajib Diperbarui')).toBeVisible()
  // Escape closes the dialog without an answer, and the service then opens it again.
  await userEvent.keyboard('{Escape}')
  await expect.element(updateButton).toBeVisible()

  await updateButton.click()
  await check
  // No new version could be fetched here, so the dialog closes although the update is mandatory,
  // and nothing is restarted.
  await expect.element(page.getByText(/belum dapat diunduh/)).toBeVisible()
  expect(device.appInfo.starts).toBe(0)
})

test('a browser fetches and starts the new version itself', async () => {
  const { container, device } = await renderInApp(null)
  device.appInfo.hasUpdate = true
  answerWith(Response.json(newer))
  // Not awaited: after a successful start the dialog is left open, so the check would not settle.
  void checkAndPrompt(container, atStart)
  await updateButton.click()
  await expect.poll(() => device.appInfo.starts).toBe(1)
})

test('whoever has a form open is told that the update discards its entries', async () => {
  const { container } = await renderInApp(null)
  const loss = page.getByText(/Isian yang belum disimpan/)
  answerWith(Response.json(newer))
  const check = checkAndPrompt(container, atStart)
  await expect.element(updateButton).toBeVisible()
  await expect.element(loss).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Tutup' }).click()
  await check

  // An open sheet lies above the home screen, which is enough for the warning; what was typed into
  // it is not looked at.
  void container.get(overlaysProvider.notifier).sheet(() => <input aria-label="Alasan izin" />)
  void checkAndPrompt(container, atStart)
  await expect.element(loss).toBeVisible()
})

test('an Android host opens the download page, if it is a safe address', async () => {
  const { container, device } = await renderInApp(null)
  // With a host present, the button opens a page instead of fetching the new version itself.
  Object.assign(device.host, { ...scriptedHost({}) })
  const open = vi.spyOn(device.links, 'open')
  for (const url of ['https://unduh.example/app', 'javascript:alert(1)']) {
    answerWith(Response.json({ ...newer, url }))
    const check = checkAndPrompt(container, atStart)
    await updateButton.click()
    // An optional dialog closes as soon as the page has been asked for, so the check settles
    // without a further click.
    await check
  }
  // The second address is not opened as given: the application's own download page takes its
  // place.
  expect(open.mock.calls.flat()).toEqual([
    'https://unduh.example/app',
    new URL('/download', location.origin).href,
  ])
})

test('only a check by hand reports that there is nothing new, or that no source answers', async () => {
  const { container } = await renderInApp(null)
  // An empty document is an answer too, one that offers nothing newer.
  answerWith(Response.json({}))
  await checkAndPrompt(container, atStart)
  const check = checkAndPrompt(container, byHand)
  await expect.element(page.getByText(/Corvanta v1\.0\.5 \(Build 30\) sudah/)).toBeVisible()
  await page.getByRole('button', { name: 'Tutup' }).click()
  await check
  answerWith(new Response('', { status: 503 }))
  // Can be awaited at once, because a failure shows a passing message and no dialog.
  await checkAndPrompt(container, byHand)
  await expect.element(page.getByText('Tidak dapat terhubung ke server pembaruan.')).toBeVisible()
})
