import type { Host } from '@/platform/host'
import { approveServerCertificate } from './certificate'
import { RequestFailure } from './failure'

export interface OutgoingRequest {
  readonly method: string
  readonly url: URL
  readonly headers: Readonly<Record<string, string>>
  readonly body?: BodyInit
  readonly responseType?: 'json' | 'bytes'
  /** The request ends after this long without progress, never after a fixed total. */
  readonly patienceMs: number
  readonly signal?: AbortSignal
}

export interface Answer {
  readonly status: number
  readonly body: unknown
}

export type Send = (request: OutgoingRequest) => Promise<Answer>

export function createTransport(host: Host): Send {
  return async ({ method, url, headers, body, responseType = 'json', patienceMs, signal }) => {
    const patience = new Patience(patienceMs)
    try {
      // A cookie or a cached answer would outlive the session.
      const response = await fetch(url, {
        method,
        headers,
        body,
        credentials: 'omit',
        cache: 'no-store',
        signal: signal ? AbortSignal.any([signal, patience.signal]) : patience.signal,
      })
      patience.renew()
      const certificate = host.certificateOf(url.hostname, Number(url.port) || 443)
      if (certificate && !(await approveServerCertificate(await certificate, url.hostname))) {
        await response.body?.cancel()
        throw new RequestFailure('certificate')
      }
      const answer = await readBody(response, patience, responseType, response.ok)
      if (!response.ok) throw new RequestFailure('status', response.status, answer)
      return { status: response.status, body: answer }
    } catch (error) {
      if (error instanceof RequestFailure) throw error
      if (signal?.aborted) throw new RequestFailure('cancelled')
      throw new RequestFailure(patience.signal.aborted ? 'timeout' : 'unreachable')
    } finally {
      patience.end()
    }
  }
}

async function readBody(
  { headers, body }: Response,
  patience: Patience,
  type: 'json' | 'bytes',
  accepted: boolean,
): Promise<unknown> {
  const contentType = headers.get('content-type') ?? ''
  // A page comes from a proxy, or from a network that asks for a login, not from the school.
  const isPage = accepted && /\bhtml\b/i.test(contentType)
  if (type === 'bytes') {
    const parts: BlobPart[] = []
    for await (const chunk of arriving(body, patience)) parts.push(chunk)
    const bytes = new Blob(parts, { type: contentType })
    if (!accepted) return new Uint8Array(await bytes.arrayBuffer())
    if (isPage) throw new RequestFailure('unreadable')
    return bytes
  }
  // Decoded as it arrives: decoding a long answer all at once would block the screen.
  const decoder = new TextDecoder()
  let text = ''
  for await (const chunk of arriving(body, patience)) text += decoder.decode(chunk, { stream: true })
  text += decoder.decode()
  if (text === '') return null
  if (isPage) throw new RequestFailure('unreadable')
  if (!/\bjson\b/.test(contentType)) return text
  try {
    return JSON.parse(text)
  } catch {
    if (!accepted) return text
    throw new RequestFailure('unreadable')
  }
}

async function* arriving(body: ReadableStream<Uint8Array<ArrayBuffer>> | null, patience: Patience) {
  const reader = body?.getReader()
  for (let part = await reader?.read(); part && !part.done; part = await reader?.read()) {
    patience.renew()
    yield part.value
  }
}

/** Aborts `signal` when nothing has moved for a while. */
class Patience {
  readonly #ending = new AbortController()
  #timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly ms: number) {
    this.renew()
  }

  get signal(): AbortSignal {
    return this.#ending.signal
  }

  renew(): void {
    clearTimeout(this.#timer)
    this.#timer = setTimeout(() => this.#ending.abort(), this.ms)
  }

  end(): void {
    clearTimeout(this.#timer)
  }
}
