import {
  isRefusal,
  loadFailureText,
  mayHaveHappened,
  perhapsSavedText,
  type SchoolApi,
} from '@/core/api/contract'
import { normalizeCardUid } from '@/core/cards'
import { type Desks, visitOfToday } from './desks'
import type { WaliScanSantri } from './records'
import type { Call, Visit } from './visit-desk'
import { recordCall, recordVisit, scanCard } from './visits'

/** What the school knows of a call. It may have given its visit no id. */
export type Recorded =
  /** The visit began with this call. */
  | { readonly kind: 'new'; readonly visitId: string | null }
  /** The visit goes on, and its student is called once more. */
  | { readonly kind: 'again'; readonly visitId: string }
  /** Nothing: only a student who is heard was called. */
  | { readonly kind: 'unnoted'; readonly visitId: string | null }
  /** Nobody is to be called before it has been tried again. */
  | { readonly kind: 'failed'; readonly reason: string; readonly call: Call }

type Api = Pick<SchoolApi, 'apiPost' | 'apiCreate'>
type OtherDesks = Pick<Desks, 'withoutGivenUp' | 'hasCalledAnew'>

interface Around {
  /** Who calls: it ends with a sign-out and a role switch. */
  readonly session: AbortSignal
  readonly desks: OtherDesks
}

/** Never fails. However often a student is called on one day, the school makes one visit. */
export async function noteAtSchool(
  api: Api,
  visit: Visit,
  santri: WaliScanSantri,
  { session, desks }: Around,
): Promise<Recorded> {
  const { call, givenUp } = visit
  try {
    const known = (call.kind === 'called' && call.visitId) || visitOfToday(santri)
    const visitId = known || (call.kind === 'unknown' ? await findVisit(api, visit, santri, desks) : null)
    // A record made now would bear the name of whoever has signed in meanwhile.
    if (session.aborted) return { kind: 'unnoted', visitId: null }
    if (visitId) {
      const isNoted = await recordCall(api, visitId)
      if (!known) return { kind: 'new', visitId }
      return { kind: isNoted ? 'again' : 'unnoted', visitId }
    }
    const isRecall = call.kind === 'called' || santri.isAlreadyCalledToday
    if (isRecall || givenUp.signal.aborted) return { kind: 'unnoted', visitId: null }
    return { kind: 'new', visitId: await beginVisit(api, visit, santri, desks) }
  } catch (error) {
    const mayBeRecorded = call.kind === 'unknown' || mayHaveHappened(error)
    return {
      kind: 'failed',
      reason: mayBeRecorded && !isRefusal(error) ? perhapsSavedText : loadFailureText(error),
      call: mayBeRecorded ? { kind: 'unknown' } : call,
    }
  }
}

/** The card tells which visits its family has today. */
async function findVisit(
  api: Api,
  { card }: Visit,
  santri: WaliScanSantri,
  desks: OtherDesks,
): Promise<string | null> {
  const scan = desks.withoutGivenUp(await scanCard(api, card))
  return visitOfToday(scan.santri.find(({ id }) => id === santri.id))
}

async function beginVisit(
  api: Api,
  visit: Visit,
  santri: WaliScanSantri,
  desks: OtherDesks,
): Promise<string | null> {
  const { card, scan, notes, givenUp } = visit
  const find = () => findVisit(api, visit, santri, desks).catch(() => null)
  const wish = {
    waliId: scan.wali.id,
    siswaId: santri.id,
    rfidUidUsed: normalizeCardUid(card.uid),
    jenisRfid: scan.jenisRfid,
    ...(notes.trim() && { notes: notes.trim() }),
  }
  try {
    return (await recordVisit(api, wish, givenUp.signal)) ?? (await find())
  } catch (error) {
    const found = mayHaveHappened(error) ? await find() : null
    // With two visits of one student nobody can tell which one this was.
    if (!found || desks.hasCalledAnew(visit)) throw error
    return found
  }
}
