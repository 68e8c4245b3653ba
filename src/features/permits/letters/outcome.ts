import { ApiException, type SchoolApi, serverTroubleText } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import { isJsonMap } from '@/core/json'
import { settings } from '@/settings'
import { type Letter, normaliseLetterCode, readLetter } from './letter'

/** Only the school can call a letter forged. Whoever could not ask it knows nothing about the letter. */
export type LetterOutcome =
  | { readonly kind: 'valid'; readonly letter: Letter }
  | { readonly kind: 'invalid' | 'unchecked'; readonly message: string }

const UNVERIFIED = 'Surat tidak terverifikasi atau format tidak valid.'
const UNKNOWN = `Surat tidak ditemukan atau kode verifikasi tidak valid.\n\nPastikan QR Code berasal dari Surat Resmi ${settings.schoolName}.`

export async function checkLetter(
  api: Pick<SchoolApi, 'apiGet'>,
  text: string,
  signal: AbortSignal,
): Promise<LetterOutcome> {
  const path = pathFor(normaliseLetterCode(text))
  if (!path) return { kind: 'invalid', message: UNKNOWN }
  return api.apiGet(path, { signal }).then(outcomeOfAnswer, outcomeOfFailure)
}

function pathFor(code: string): string | null {
  try {
    return apiPath`surat/verify/${code}`
  } catch {
    return null
  }
}

function outcomeOfAnswer(answer: unknown): LetterOutcome {
  if (!isJsonMap(answer)) return { kind: 'unchecked', message: serverTroubleText }
  if (answer.verified !== true) return { kind: 'invalid', message: UNVERIFIED }
  try {
    return { kind: 'valid', letter: readLetter(answer) }
  } catch {
    return { kind: 'unchecked', message: serverTroubleText }
  }
}

function outcomeOfFailure(error: unknown): LetterOutcome {
  const { statusCode, message } = error instanceof ApiException ? error : new ApiException(String(error))
  if (statusCode === 410) return { kind: 'invalid', message }
  // A server without this service answers "Cannot GET …", whatever the letter.
  if (statusCode === 404 && !message.startsWith('Cannot ')) return { kind: 'invalid', message: UNKNOWN }
  return { kind: 'unchecked', message }
}
