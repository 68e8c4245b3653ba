import { expect, test, vi } from 'vitest'
import { ApiException, perhapsSavedText } from '@/core/api/contract'
import type { Call, Visit } from './desk-state'
import { noteAtSchool } from './recorded'
import { readWaliScan, type WaliScanSantri } from './records'

const family = (latestLogToday?: object, isAlreadyCalledToday = false) => ({
  wali: { id: 7 },
  santri: [{ id: 's1', namaLengkap: 'Ani', latestLogToday, isAlreadyCalledToday }],
})
const here = family({ id: 'v9' })

interface Situation {
  /** What the desk knows. */
  call?: Call
  scan?: object
  /** What the school answers: about the card, to a new visit, and to another call of one. */
  card?: unknown
  visit?: unknown
  again?: unknown
  hasCalledAnew?: boolean
}

/** A school that answers the questions of one call, and what it was asked. */
async function call(situation: Situation, session = new AbortController(), givenUp = new AbortController()) {
  const { call = { kind: 'none' }, scan = family(), card = family(), hasCalledAnew = false } = situation
  const asked: string[] = []
  const api = vi.fn(async (path: string) => {
    const kind = path.replace('visitor-logs', 'visit').replace('visit/wali-rfid/scan', 'card')
    asked.push(kind)
    const answer = { card, visit: situation.visit ?? { id: 12 } }[kind] ?? situation.again
    const given = typeof answer === 'function' ? answer() : answer
    if (given instanceof Error) throw given
    return given
  })
  const read = readWaliScan(scan)
  const visit = { card: { uid: '1111', source: 'usb' }, scan: read, notes: '', call, givenUp } as Visit
  const desks = { withoutGivenUp: (each: Visit['scan']) => each, hasCalledAnew: () => hasCalledAnew }
  const around = { session: session.signal, desks }
  const santri = read?.santri[0] as WaliScanSantri
  return { recorded: await noteAtSchool({ apiPost: api, apiCreate: api }, visit, santri, around), asked }
}

const lost = new ApiException('Waktu habis.')
const offline = new ApiException('Tidak ada internet.', null, { wasSent: false })
const refused = new ApiException('Ditolak.', 422)
const unknown = { kind: 'unknown' } as const
const called = (visitId: string | null) => ({ kind: 'called', visitId, audioError: null }) as const
const failed = (reason: string, call: Call = unknown) => ({ kind: 'failed', reason, call })
const none = { kind: 'none' } as const

test.each<[string, Situation, object, string[]]>([
  ['for the first time', {}, { kind: 'new', visitId: '12' }, ['visit']],
  ['without an id', { visit: {}, card: here }, { kind: 'new', visitId: 'v9' }, ['visit', 'card']],
  ['without any id', { visit: {}, card: lost }, { kind: 'new', visitId: null }, ['visit', 'card']],
  ['in vain', { visit: refused }, failed('Ditolak.', none), ['visit']],
  ['offline', { visit: offline }, failed('Tidak ada internet.', none), ['visit']],

  ['once more today', { scan: here }, { kind: 'again', visitId: 'v9' }, ['visit/v9/call']],
  ['and not noted', { scan: here, again: lost }, { kind: 'unnoted', visitId: 'v9' }, ['visit/v9/call']],
  ['in a visit without an id', { scan: family(undefined, true) }, { kind: 'unnoted', visitId: null }, []],
  ['again', { call: called('v1') }, { kind: 'again', visitId: 'v1' }, ['visit/v1/call']],
  ['again without an id', { call: called(null) }, { kind: 'unnoted', visitId: null }, []],

  ['without an answer', { visit: lost }, failed(perhapsSavedText), ['visit', 'card']],
  ['and found', { visit: lost, card: here }, { kind: 'new', visitId: 'v9' }, ['visit', 'card']],
  [
    'and found beside another one',
    { visit: lost, card: here, hasCalledAnew: true },
    failed(perhapsSavedText),
    ['visit', 'card'],
  ],
  [
    'after a lost answer, and found',
    { call: unknown, card: here },
    { kind: 'new', visitId: 'v9' },
    ['card', 'visit/v9/call'],
  ],
  ['after a lost answer', { call: unknown }, { kind: 'new', visitId: '12' }, ['card', 'visit']],
  ['on a dead line', { call: unknown, card: offline }, failed(perhapsSavedText), ['card']],
  ['with a refused card', { call: unknown, card: refused }, failed('Ditolak.'), ['card']],
])('a student who is called %s', async (_how, situation, recorded, requests) => {
  expect(await call(situation)).toEqual({ recorded, asked: requests })
})

test.each(['session', 'givenUp'])('nothing is recorded any more once the %s has ended', async what => {
  const ending = new AbortController()
  const card = () => {
    ending.abort()
    return family()
  }
  const signals = what === 'session' ? [ending] : [undefined, ending]
  const { recorded, asked } = await call({ call: unknown, card }, ...signals)
  expect([recorded, asked]).toEqual([{ kind: 'unnoted', visitId: null }, ['card']])
})
