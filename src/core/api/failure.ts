import { isJsonMap, type JsonMap } from '@/core/json'
import { ApiException, serverTroubleText } from './contract'

export type FailureKind = 'timeout' | 'unreachable' | 'cancelled' | 'certificate' | 'status' | 'unreadable'

/** A request that gave no usable answer. `body` is what the server said, as bytes when bytes were asked for. */
export class RequestFailure extends Error {
  constructor(
    readonly kind: FailureKind,
    readonly status: number | null = null,
    readonly body: unknown = null,
  ) {
    super(kind)
    this.name = 'RequestFailure'
  }

  get isNetworkTrouble(): boolean {
    return this.kind === 'timeout' || this.kind === 'unreachable'
  }

  /** Something has answered: the school, or a proxy on the way. */
  get isAnswered(): boolean {
    return this.status !== null || this.kind === 'unreadable'
  }
}

const descriptions: Record<FailureKind, string> = {
  timeout: 'Tidak dapat terhubung ke server. Periksa koneksi internet Anda.',
  unreachable: 'Tidak dapat terhubung ke server. Periksa koneksi internet Anda.',
  cancelled: 'Permintaan dibatalkan.',
  certificate: 'Sertifikat server tidak dikenali.',
  status: 'Permintaan ditolak oleh server.',
  unreadable: serverTroubleText,
}

/** The sentence that people see. */
export function mapApiError({ kind, status, body }: RequestFailure, wasSent = true): ApiException {
  const message = serverMessage(body, status)?.trim() ? serverMessage(body, status) : null
  const said = isPage(body) ? null : message
  return new ApiException(messageFor(status, message) ?? descriptions[kind], status, { said, wasSent })
}

/** An HTML page comes from a proxy, never from the school. */
const isPage = (body: unknown) => typeof body === 'string' && /<html|<!doctype/i.test(body)

function messageFor(status: number | null, message: string | null): string | null {
  if (status === 429) return 'Terlalu banyak percobaan. Silakan tunggu beberapa menit.'
  if (message !== null || status === null) return message
  if (status === 401) return 'Sesi Anda telah berakhir atau kredensial salah.'
  if (status === 403) return 'Anda tidak memiliki akses ke fitur ini.'
  return status >= 500 ? serverTroubleText : null
}

function serverMessage(body: unknown, status: number | null): string | null {
  if (body instanceof Uint8Array) return messageInBytes(body)
  if (typeof body === 'string') {
    return isPage(body) ? `Server Error (${status ?? 'unknown'}).` : body
  }
  if (!isJsonMap(body)) return null
  const message = messageOf(body)
  return message?.trim() || body.error === undefined || body.error === null ? message : asText(body.error)
}

function messageInBytes(bytes: Uint8Array): string | null {
  try {
    const text = new TextDecoder('utf-8', { fatal: true }).decode(bytes)
    const body: unknown = JSON.parse(text)
    return isJsonMap(body) ? messageOf(body) : text
  } catch {
    return null
  }
}

/** Validation errors come as a list, of which the first is enough. */
function messageOf({ message }: JsonMap): string | null {
  const first = Array.isArray(message) && message.length > 0 ? message[0] : message
  return first === undefined || first === null ? null : asText(first)
}

const asText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value))
