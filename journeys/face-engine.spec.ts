import { readFileSync } from 'node:fs'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { constants, createGzip } from 'node:zlib'
import { preview } from 'vite'
import { isSynced, openMenu, patiently } from './everyday'
import { cameraOf } from './face-camera'
import { expect, test } from './fixtures'

const dist = 'dist'
const ENGINE = /\.tflite$|\/litert_wasm/
const CHUNK = 128 * 1024

/** Starts a school whose line stops after every few megabytes of the face engine. `cut` then breaks the connection. */
async function startSchool(bytesBetweenBreaks: number) {
  const lengths = new Map<string, number>()
  const line = { lengths, sent: 0, cut: null as (() => void) | null }
  let passes = bytesBetweenBreaks
  const send = async ({ url = '', headers }: IncomingMessage, response: ServerResponse) => {
    const file = readFileSync(dist + url)
    lengths.set(url, file.length)
    const start = Number(/\d+/.exec(headers.range ?? '')?.[0] ?? 0)
    response.setHeader('Content-Type', url.endsWith('.wasm') ? 'application/wasm' : 'text/javascript')
    response.setHeader('Cache-Control', 'max-age=3600')
    let out: NodeJS.WritableStream = response
    if (start > 0) {
      response.writeHead(206, { 'Content-Range': `bytes ${start}-${file.length - 1}/${file.length}` })
    } else {
      response.setHeader('Content-Encoding', 'gzip')
      const packed = createGzip({ flush: constants.Z_SYNC_FLUSH })
      packed.pipe(response)
      out = packed
    }
    for (let at = start; at < file.length; at += CHUNK) {
      const chunk = file.subarray(at, at + CHUNK)
      await new Promise<void>(sent => out.write(chunk, () => sent()))
      line.sent += chunk.length
      passes -= chunk.length
      if (passes > 0) continue
      await new Promise<void>(cut => {
        line.cut = cut
      })
      line.cut = null
      passes = bytesBetweenBreaks
      response.destroy()
      return
    }
    out.end()
  }
  const server = await preview({
    logLevel: 'silent',
    build: { outDir: dist },
    preview: { port: 0 },
    plugins: [
      {
        name: 'line',
        configurePreviewServer: ({ middlewares }) =>
          void middlewares.use((request, response, next) =>
            ENGINE.test(request.url ?? '') ? void send(request, response) : next(),
          ),
      },
    ],
  })
  return Object.assign(line, { address: server.resolvedUrls?.local[0] ?? '', close: () => server.close() })
}

test('the face engine arrives over a line that breaks again and again, and nothing comes twice', async ({
  browser,
  signIn,
}) => {
  // This journey downloads the whole engine and starts it.
  test.slow()
  const school = await startSchool(5_000_000)
  const page = await browser.newPage({ baseURL: school.address })
  await cameraOf(page)
  await signIn('guru', page)
  await isSynced(page)
  await openMenu(page, /^Profil Santri/, 'Pindai Wajah • Profil Santri')
  for (const percent of [28, 57, 86]) {
    await expect.poll(() => school.cut !== null, patiently).toBe(true)
    await expect(
      page.getByText(new RegExp(`^Menyiapkan sensor.* (${percent}|${percent + 1})%`)),
    ).toBeVisible()
    school.cut?.()
  }
  await expect(page.getByText(/^Posisikan wajah Anda/)).toBeVisible(patiently)
  const total = [...school.lengths.values()].reduce((sum, length) => sum + length)
  expect(school.sent / total).toBeCloseTo(1)
  await page.close()
  await school.close()
})
