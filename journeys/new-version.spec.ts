import { readFileSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { type Connect, preview } from 'vite'
import { schoolPlugin } from '../school/vite-plugin'
import { signOut } from './everyday'
import { expect, test } from './fixtures'

const dist = 'dist'
const CHANGED = /"revision":"(\w+)","url":"(index\.html|sounds\/[^"]+)"/g

/** Serves the application's files. Once `isRenewed`, it serves a next version in which some of them have changed. */
async function startHost() {
  const worker = readFileSync(`${dist}/worker.js`, 'utf8')
  const nextWorker = worker.replace(CHANGED, '"revision":"$1-next","url":"$2"')
  const changed = [...worker.matchAll(CHANGED)].map(([, , url]) => `/${url}`)
  const host = {
    changed,
    isRenewed: false,
    answered: [] as string[],
    /** How many files still arrive before the line breaks. */
    passes: 0,
    /** How many did not arrive. */
    lost: 0,
  }
  const answer: Connect.NextHandleFunction = ({ url = '' }, response, next) => {
    if (!host.isRenewed || /^\/(api|download)\//.test(url)) next()
    else if (url === '/worker.js') response.setHeader('Content-Type', 'text/javascript').end(nextWorker)
    else if (host.passes-- > 0) {
      host.answered.push(url)
      next()
    } else {
      host.lost++
      response.writeHead(503).end()
    }
  }
  const server = await preview({
    configFile: false,
    logLevel: 'silent',
    build: { outDir: dist },
    // At another address the port could be free although another school has it.
    preview: { host: '127.0.0.1', port: 0 },
    plugins: [
      schoolPlugin(),
      { name: 'host', configurePreviewServer: ({ middlewares }) => void middlewares.use(answer) },
    ],
  })
  return Object.assign(host, { address: server.resolvedUrls?.local[0] ?? '', close: () => server.close() })
}

const isWaiting = (page: Page) =>
  page.evaluate(async () => !!(await navigator.serviceWorker.getRegistration())?.waiting)

test('a new version arrives piece by piece, however often the line breaks', async ({ page }) => {
  const host = await startHost()
  await page.goto(host.address)
  await page.evaluate(async () => void (await navigator.serviceWorker.ready))
  host.isRenewed = true
  for (const opening of [1, 2, 3]) {
    host.passes = 3
    await page.reload()
    // Two files are on their way at a time.
    await expect.poll(() => host.lost).toBe(2 * opening)
  }

  host.passes = 100
  await page.reload()
  await expect.poll(() => isWaiting(page)).toBe(true)
  expect(host.answered.toSorted()).toEqual(host.changed.toSorted())
  await host.close()
})

test('a tablet whose other tab has started the new version follows at the sign-out', async ({
  browser,
  signIn,
}) => {
  const host = await startHost()
  const tablet = await browser.newContext({ baseURL: host.address })
  const [other, desk] = [await tablet.newPage(), await tablet.newPage()]
  await signIn('guru', other)
  await other.evaluate(async () => void (await navigator.serviceWorker.ready))
  await desk.goto('/')
  await desk.evaluate(() => {
    navigator.serviceWorker.addEventListener('controllerchange', () =>
      Object.assign(window, { isOvertaken: true }),
    )
  })
  // A page that somebody uses does not start the new version itself.
  await desk.getByRole('button', { name: 'Aktifitas', exact: true }).click()
  Object.assign(host, { isRenewed: true, passes: 100 })
  await other.evaluate(async () => void (await (await navigator.serviceWorker.getRegistration())?.update()))
  await expect.poll(() => isWaiting(other)).toBe(true)

  // A browser that is being tested does not end the old version's worker by itself. The new version would wait for that,
  // and the next page to open would never load.
  const tools = await tablet.newCDPSession(desk)
  await tools.send('ServiceWorker.enable')
  const isOvertaken = async () => {
    if (await isWaiting(desk)) await tools.send('ServiceWorker.stopAllWorkers')
    return desk.evaluate(() => 'isOvertaken' in window)
  }
  // The next opening starts the new version. On a very slow machine it takes another one.
  await expect(async () => {
    await other.reload()
    await expect.poll(isOvertaken, { intervals: [2000], timeout: 15_000 }).toBe(true)
  }).toPass()

  const renewed = desk.waitForEvent('load')
  await signOut(desk)
  await renewed
  await tablet.close()
  await host.close()
})
