import { type Browser, chromium, type Page } from 'playwright-core'
import { build, createServer, preview } from 'vite'
import { chromiumOptions } from '../scripts/chromium.mjs'
import { measureScansDuringDownload, measureScansWithBacklog } from './busy-school'
import { readFacePictures } from './face-pictures'
import type { Pair } from './records'
import { measureScans, spread } from './scan'

const PORT = Number(process.env.PORT || 4180)
const ADDRESS = `http://127.0.0.1:${PORT}`
const STUDENTS = '5000'
/** How many times slower than this machine a cheap phone is. */
const SLOWDOWN = 4

const line = (title: string, value: number, beside: number, unit = 'ms') =>
  console.log(
    `${title.padEnd(44)} ${value.toFixed(1).padStart(8)} ${unit}  ${(value / beside).toFixed(2).padStart(7)} × plain (${beside.toFixed(1)})`,
  )

/** The whole measurement: records first, then the built application. */
export async function runBench(): Promise<void> {
  process.env.STUDENTS = STUDENTS
  const browser = await chromium.launch(chromiumOptions())
  try {
    await benchRecords(browser)
    await benchApplication(browser)
  } finally {
    await browser.close()
  }
}

async function benchRecords(browser: Browser): Promise<void> {
  const server = await createServer({ logLevel: 'error', server: { port: PORT } })
  await server.listen()
  const page = await browser.newPage()
  await page.goto(`${ADDRESS}/bench/index.html`)
  await page.waitForFunction('window.bench')
  const measure = (name: string) => page.evaluate(`window.bench.${name}()`) as Promise<Pair>
  await measure('signIn')
  for (const [title, name] of [
    ['Full download of 5,000 students applied', 'download'],
    ['1,000 attendance records uploaded', 'upload'],
    ['Waiting records counted', 'countWaiting'],
    ['Student found by card', 'lookUpCard'],
  ] as const) {
    await measure(name)
    line(title, ...(await measure(name)))
  }
  await page.close()
  await benchFaces(browser)
  await server.close()
}

async function benchFaces(browser: Browser): Promise<void> {
  const page = await browser.newPage()
  await page.goto(`${ADDRESS}/bench/faces.html`)
  await page.waitForFunction('window.bench')
  line('Face found among 3,000', ...((await page.evaluate('window.bench.match()')) as Pair))
  const others = readFacePictures()
  if (others.length > 0) {
    console.table(await page.evaluate(`window.bench.tellApart(${JSON.stringify(others)})`))
  } else {
    console.log('Nobody was compared: no test faces (Debian: python3-skimage, or name their file in FACES).')
  }

  const browserTools = await page.context().newCDPSession(page)
  await browserTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  const { medianMs, p95Ms } = spread((await page.evaluate('window.bench.recognise()')) as number[])
  console.log(
    `From a frame to its student, slowed 4 times: median ${medianMs} ms, 95th percentile ${p95Ms} ms`,
  )
  await page.close()
}

async function benchApplication(browser: Browser): Promise<void> {
  // The first server has left its own NODE_ENV here, with which no service worker would be installed.
  process.env.NODE_ENV = 'production'
  await build({ logLevel: 'error' })
  const server = await preview({ logLevel: 'error', preview: { port: PORT } })
  const page = await browser.newPage({ viewport: { width: 390, height: 844 } })
  await page.goto(`${ADDRESS}/`)
  await page.getByLabel('Username / NIS / Email').fill('guru')
  await page.getByLabel('Password', { exact: true }).fill('demo-selvagra')
  await page.getByRole('button', { name: 'Masuk', exact: true }).click()
  await page.getByRole('navigation').waitFor()
  await page.getByText(/^Data sinkron/).waitFor({ timeout: 120_000 })
  await page.evaluate('navigator.serviceWorker.ready')

  line(
    'Signed-in start, processor slowed 4 times',
    await startTime(page, '/'),
    await startTime(page, '/favicon.svg'),
  )

  await openDesk(page)
  const figures = await measureScans(page, { slowdown: SLOWDOWN })
  const { scan, plainWrite, first100, last100 } = figures
  line('Scan, median', scan.medianMs, plainWrite.medianMs)
  line('Scan, 95th percentile', scan.p95Ms, plainWrite.p95Ms)
  line('The last hundred of a thousand scans', last100.medianMs, first100.medianMs)
  const busy = await measureScansDuringDownload(page, { slowdown: SLOWDOWN })
  line('Scan while 25,000 rows arrive, median', busy.medianMs, plainWrite.medianMs)
  // Not the longest: the test browser copies the whole answer for itself, and stops the page meanwhile.
  line('Scan while 25,000 rows arrive, 95th percentile', busy.p95Ms, plainWrite.p95Ms)
  const longest = await measureScansWithBacklog(page, { slowdown: SLOWDOWN })
  line('Scan while 3,000 with photos wait, longest', longest, plainWrite.medianMs)
  console.log(`The page has grown by ${figures.grownBy} elements in ${figures.scans} scans`)
  await page.close()
  await server.close()
}

/** From the address until the menus can be tapped; a bare picture stands for an empty page. */
async function startTime(page: Page, address: string): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN })
  const start = performance.now()
  await page.goto(`${ADDRESS}${address}`, { waitUntil: 'commit' })
  if (address === '/') await page.getByRole('button', { name: 'Absensi Kegiatan' }).waitFor()
  else await page.waitForLoadState()
  const took = performance.now() - start
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 1 })
  await browser.detach()
  return took
}

async function openDesk(page: Page): Promise<void> {
  await page.goto(`${ADDRESS}/`)
  await page.getByRole('button', { name: 'Absensi Kegiatan' }).click()
  await page.getByRole('button', { name: 'Verifikasi & Mulai Presensi' }).click()
  await page.getByLabel('Password Akun Anda').fill('demo-selvagra')
  await page.keyboard.press('Enter')
  await page.getByText('Reader terhubung').waitFor()
}
