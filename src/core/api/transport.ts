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
  readonly accepts?: (status: number) => boolean
  readonly signal?: AbortSignal
}

export interface Answer {
  readonly status: number
  readonly body: unknown
}

export type Send = (request: OutgoingRequest) => Promise<Answer>

const isSuccess = (status: number) => status >= 200 && status < 300

export function createTransport(host: Host): Send {
  return async ({
    method,
    url,
    headers,
    body,
    responseType = 'json',
    patienceMs,
    accepts = isSuccess,
    signal,
  }) => {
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
      // Without its status: a browser allows no body beside a 204, not even the empty one that it gave us.
      const arriving = new Response(response.body?.pipeThrough(patience.renewedByChunks()), {
        headers: response.headers,
      })
      const accepted = accepts(response.status)
      const answer = await readBody(arriving, responseType, accepted)
      if (!accepted) throw new RequestFailure('status', response.status, answer)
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

async function readBody(response: Response, type: 'json' | 'bytes', accepted: boolean): Promise<unknown> {
  if (type === 'bytes') return accepted ? response.blob() : new Uint8Array(await response.arrayBuffer())
  const text = await response.text()
  if (text === '') return null
  if (!/\bjson\b/.test(response.headers.get('content-type') ?? '')) return text
  try {
    return JSON.parse(text)
  } catch {
    if (!accepted) return text
    throw new RequestFailure('unreadable')
  }
}

/** Runs out when nothing has moved for a while. */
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

  renewedByChunks(): TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>> {
    return new TransformStream({
      transform: (chunk, rest) => {
        this.renew()
        rest.enqueue(chunk)
      },
    })
  }

  end(): void {
    clearTimeout(this.#timer)
  }
}
