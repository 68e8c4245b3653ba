import { isJsonMap, type JsonMap } from '@/core/json'
import { formatWib, readInstant } from '@/core/time'
import { settings } from '@/settings'

/** What a letter says, as the school holds it. */
export interface Letter {
  readonly student: {
    readonly name: string
    readonly nis: string
    readonly kelas: string
    readonly room: string
    readonly photo: string | null
  }
  readonly purpose: string
  readonly departure: string
  readonly returnDeadline: string
  readonly extensionNote: string | null
  readonly pickUp: string
  readonly pickUpPhone: string | null
  readonly letterNumber: string
  readonly signee: string
  readonly signeeRole: string
  readonly institution: string
}

/** A code is read from a QR code, a link or the letter's own number. */
export function normaliseLetterCode(text: string): string {
  const trimmed = text.trim().replace(/^KVRA-IZIN:/i, '')
  const [, link] = /^.*\/surat\/verify\/([^?]*)/s.exec(trimmed) ?? []
  return (link ?? trimmed).trim()
}

/** Throws when the answer is not a letter: a text of another kind must not pass for one. */
export function readLetter(reply: JsonMap): Letter {
  const student = partOf(reply, 'student')
  const permit = partOf(reply, 'permit')
  const name = textIn(student, 'name') ?? textIn(reply, 'recipient') ?? 'Santri KVRA'
  const room = textIn(student, 'kamar') ?? '-'
  const phone = textIn(permit, 'penjemputPhone') ?? '-'
  return {
    student: {
      name,
      nis: textIn(student, 'nis') ?? '-',
      kelas: textIn(student, 'kelas') ?? '-',
      room: `${room} (${textIn(student, 'asrama') ?? '-'})`,
      photo: textIn(student, 'foto'),
    },
    purpose: textIn(permit, 'reason') ?? textIn(reply, 'subject') ?? 'Izin Pulang Santri',
    departure: momentOf(textIn(permit, 'exitTime')),
    returnDeadline: momentOf(textIn(permit, 'estimatedReturnTime')),
    extensionNote: extensionNoteOf(permit),
    pickUp: `${textIn(permit, 'penjemputNama') ?? '-'} (${textIn(permit, 'penjemputHubungan') ?? 'Wali'})`,
    pickUpPhone: phone === '-' ? null : phone,
    letterNumber: textIn(reply, 'letterNumber') ?? '-',
    signee: textIn(reply, 'signeeName') ?? 'Pengurus Pesantren',
    signeeRole: textIn(reply, 'signeeRole') ?? 'Pengurus',
    institution: textIn(reply, 'institution') ?? settings.schoolName,
  }
}

function extensionNoteOf({ extension }: JsonMap): string | null {
  if (!isJsonMap(extension)) return null
  const original = readInstant(extension.originalReturnTime)
  const times = (extension.count ?? null) === null ? '' : `${extension.count}x `
  return original && `Diperpanjang ${times}(semula ${formatWib(original, PATTERN)})`
}

const PATTERN = 'dd MMM yyyy, HH:mm'

/** A text that is no date is shown as it came. */
function momentOf(text: string | null): string {
  const moment = readInstant(text)
  return moment ? formatWib(moment, PATTERN) : text || '-'
}

function textIn(map: JsonMap, key: string): string | null {
  const value = map[key] ?? null
  if (value !== null && typeof value !== 'string') throw new TypeError(`"${key}" is no text`)
  return value
}

function partOf(reply: JsonMap, key: string): JsonMap {
  const value = reply[key] ?? {}
  if (!isJsonMap(value)) throw new TypeError(`"${key}" is no object`)
  return value
}
