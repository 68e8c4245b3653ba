import { beforeEach, expect, test, vi } from 'vitest'
import { keepFiles, keptFile } from './kept-files'

const address = 'https://school.test/assets/model-1.tflite'
const file = Uint8Array.from({ length: 1_000_000 }, (_, index) => index % 251)
const type = { 'Content-Type': 'application/octet-stream' }

/** An answer whose connection breaks after this many bytes. */
function breaking(bytes: Uint8Array<ArrayBuffer>, after: number): ReadableStream {
  const parts = [bytes.slice(0, after / 2), bytes.slice(after / 2, after)]
  return new ReadableStream({
    pull(controller) {
      const next = parts.shift()
      if (next) controller.enqueue(next)
      else controller.error(new TypeError('network error'))
    },
  })
}

const restWith = (headers: HeadersInit) => (start: number) =>
  new Response(file.slice(start), {
    status: 206,
    headers: { ...type, 'Content-Range': `bytes ${start}-${file.length - 1}/${file.length}`, ...headers },
  })
const rest = restWith({})
const whole = () => new Response(file, { headers: type })

let answers: ((start: number, line: AbortSignal) => Response)[]
let asked: number[]
const keep = () => keepFiles({ [address]: 1 }, () => {})

beforeEach(() => {
  const kept = new Map<string, Response>()
  const cache = {
    keys: async () => [...kept.keys()].map(url => ({ url })),
    match: async (url: string) => kept.get(url)?.clone(),
    put: async (url: string, response: Response) => void kept.set(url, response),
    delete: async ({ url }: { url: string }) => kept.delete(url),
  }
  vi.stubGlobal('location', { href: 'https://school.test/' })
  vi.stubGlobal('caches', { open: async () => cache, match: cache.match })
  vi.stubGlobal(
    'fetch',
    async (_url: string, { headers, signal }: { headers?: { Range: string }; signal: AbortSignal }) => {
      const start = Number(/\d+/.exec(headers?.Range ?? '')?.[0] ?? 0)
      asked.push(start)
      return answers.shift()?.(start, signal)
    },
  )
  asked = []
  answers = [() => new Response(breaking(file, 600_000), { headers: type })]
  return () => vi.unstubAllGlobals()
})

test.each([
  [
    'goes on there',
    [() => new Response(breaking(file.slice(600_000), 200_000), rest(600_000)), rest],
    [600_000, 800_000],
  ],
  ['sends the whole', [whole, whole], [600_000, 0]],
  ['packs the part', [restWith({ 'Content-Encoding': 'gzip' }), whole], [600_000, 0]],
  ['has a shorter file', [() => new Response(null, { status: 416 }), whole], [600_000, 0]],
  [
    'shows a page to sign in to its network',
    [() => new Response('', { headers: { 'Content-Type': 'text/html' } }), rest],
    [600_000, 600_000],
  ],
] satisfies [string, ((start: number) => Response)[], number[]][])(
  'after a break, a server that %s completes the file',
  async (_what, next, starts) => {
    answers.push(...next)
    await expect(keep()).rejects.toThrow()
    while (answers.length > 0) await keep().catch(() => {})
    expect(asked).toEqual([0, ...starts])
    expect(Buffer.from(await (await keptFile(address)).arrayBuffer()).equals(file)).toBe(true)
    await keep()
    expect(asked).toHaveLength(3)
  },
)

test('a silent connection is given up, and what has arrived stays', async () => {
  vi.useFakeTimers()
  const silent = (line: AbortSignal) =>
    new ReadableStream({
      start(controller) {
        controller.enqueue(file.slice(0, 500))
        line.addEventListener('abort', () => controller.error(line.reason))
      },
    })
  answers = [(_start, line) => new Response(silent(line), { headers: type }), rest]
  const attempt = expect(keep()).rejects.toThrow('silence')
  await vi.advanceTimersByTimeAsync(31_000)
  await attempt
  vi.useRealTimers()
  await keep()
  expect(asked).toEqual([0, 500])
})
