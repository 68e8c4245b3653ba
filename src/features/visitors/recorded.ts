import {
  isRefusal,
  loadFailureText,
  mayHaveHappened,
  perhapsSavedText,
  type SchoolApi,
} from '@/core/api/contract'
import { normalizeCardUid } from '@/core/cards'
import { type Call, type Visit, visitOfToday } from './desk-state'
import type { Desks } from './desks'
import type { WaliScanSantri } from './records'
import { recordCall, recordVisit, scanCard } from './visits'

/** What the school has noted of a call. `visitId` is null where it has given the visit no id. */
export type Recorded =
  /** A new visit has begun with this call. */
  | { readonly kind: 'new'; readonly visitId: string | null }
  /** The student was called before in the same visit; this call was added to it. */
  | { readonly kind: 'again'; readonly visitId: string }
  /** The school has not noted this call, so it counts only if the student hears it. */
  | { readonly kind: 'unnoted'; readonly visitId: string | null }
  /** The student must not be called yet: somebody has to press the button again. */
  | { readonly kind: 'failed'; readonly reason: string; readonly call: Call }

type Api = Pick<SchoolApi, 'apiPost' | 'apiCreate'>
type OtherDesks = Pick<Desks, 'withoutGivenUp' | 'hasCalledAnew'>

interface Around {
  /** Ends when the person who calls signs out or switches the role. */
  readonly session: AbortSignal
  readonly desks: OtherDesks
}

/** Tells the school of a call. It never throws. All calls of a student on one day belong to one visit. */
export async function noteAtSchool(
  api: Api,
  visit: Visit,
  santri: WaliScanSantri,
  { session, desks }: Around,
): Promise<Recorded> {
  const { call, givenUp } = visit
  try {
    const known = (call.kind === 'called' && call.visitId) || visitOfToday(santri)
    // The last call may have begun a visit although its answer was lost.
    const begun = !known && call.kind === 'unknown' ? await findVisit(api, visit, santri, desks) : null
    // The school would record it under the name of the person who has signed in since.
    if (session.aborted) return { kind: 'unnoted', visitId: null }
    if (known) return { kind: (await recordCall(api, known)) ? 'again' : 'unnoted', visitId: known }
    if (begun) {
      await recordCall(api, begun)
      return { kind: 'new', visitId: begun }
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

/** The visit that the student has today, as the school answers when the family's card is read again. */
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
    // The student was called again meanwhile, so the visit that was found may be that other one.
    if (!found || desks.hasCalledAnew(visit)) throw error
    return found
  }
}
