import { readFileSync } from 'node:fs'
import { type Connect, preview } from 'vite'
import { expect, test } from './fixtures'

const dist = 'dist'
const CHANGED = /"revision":"(\w+)","url":"(index\.html|sounds\/[^"]+)"/g

/** Serves the application's files. Once `isRenewed`, it serves a next version in which some of them have changed. */
async function startHost() {
  const worker = readFileSync(`${dist}/worker.js`, 'utf8')
  const nextWorker = worker.replace(CHANGED, '"revision":"$1-next","url":"$2"')
  const changed = [...worker.matchAll(CHANGED)].map(([, , url]) => `/${url}`)
  const host = {
    ...{ changed, isRenewed: false, answered: [] as string[] },
    /** How many files still arrive before the line breaks, and how many were lost. */
    ...{ passes: 0, lost: 0 },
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
    ...{ configFile: false, logLevel: 'silent', build: { outDir: dist }, preview: { port: 0 } },
    plugins: [{ name: 'host', configurePreviewServer: ({ middlewares }) => void middlewares.use(answer) }],
  })
  return Object.assign(host, { address: server.resolvedUrls?.local[0] ?? '', close: () => server.close() })
}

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
  const isReady = async () => !!(await navigator.serviceWorker.getRegistration())?.waiting
  await expect.poll(() => page.evaluate(isReady)).toBe(true)
  expect(host.answered.toSorted()).toEqual(host.changed.toSorted())
  await host.close()
})
