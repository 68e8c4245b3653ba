import type { SchoolApi } from '@/core/api/contract'
import {
  filterIzinKeluarByStatus,
  type IzinKeluarModel,
  type LocalDatabase,
  type SantriModel,
  type Stored,
  sortIzinKeluarByExitTimeDesc,
} from '@/core/database'
import { isJsonMap } from '@/core/json'
import { exitPermitsAskedNow } from '@/core/sync/download'
import { extendedReturnTime, hasActiveIzinKeluar, isOut } from './rules'

export type StoredPermit = Stored<IzinKeluarModel>

export interface GatePermits {
  /** In the order in which this device came to know them. */
  readonly active: readonly StoredPermit[]
  /** The newest first, and no more than the gate looks back at. */
  readonly returned: readonly StoredPermit[]
  /** When each of them left, also those that are not in the list. */
  readonly exitTimes: readonly Date[]
}

const MOST_RETURNED = 100

const loadActiveIzinKeluar = ({ izinKeluarCollection }: LocalDatabase) =>
  izinKeluarCollection.find(filterIzinKeluarByStatus('keluar')).all()

const loadReturnedIzinKeluar = ({ izinKeluarCollection }: LocalDatabase) =>
  izinKeluarCollection.find(filterIzinKeluarByStatus('kembali'), sortIzinKeluarByExitTimeDesc).all()

export async function loadGatePermits(db: LocalDatabase): Promise<GatePermits> {
  const active = await loadActiveIzinKeluar(db)
  const returned = await loadReturnedIzinKeluar(db)
  return {
    active,
    returned: returned.slice(0, MOST_RETURNED),
    exitTimes: [...active, ...returned].map(({ exitTime }) => exitTime),
  }
}

/** Stores nothing and gives false when the student is already out: another tab or tablet may have been quicker. */
export function saveIzinKeluar(
  db: LocalDatabase,
  permit: IzinKeluarModel,
  student: SantriModel,
): Promise<boolean> {
  return db.izinKeluarCollection.write(async () => {
    if (hasActiveIzinKeluar(await loadActiveIzinKeluar(db), student)) return false
    await db.izinKeluarCollection.put(permit)
    return true
  })
}

/** Gives the new deadline, or null when the student has come back meanwhile, perhaps at another tablet. */
export function extendPermit(
  { izinKeluarCollection }: LocalDatabase,
  localId: string,
  minutes: number,
): Promise<Date | null> {
  return izinKeluarCollection.write(async () => {
    const [permit] = await izinKeluarCollection.withKeys([localId])
    if (!permit || !isOut(permit)) return null
    const estimatedReturnTime = extendedReturnTime(permit.estimatedReturnTime, minutes)
    await izinKeluarCollection.put({ ...permit, estimatedReturnTime, synced: false })
    return estimatedReturnTime
  })
}

export interface NotedReturn {
  readonly permit: StoredPermit
  /** Whether the school already had the whole permit except the return. */
  readonly wasSent: boolean
}

/** A return that was recorded before keeps its time. Null when this device has no such permit. */
export function markIzinKeluarReturnedLocally(
  { izinKeluarCollection }: LocalDatabase,
  localId: string,
  time: Date,
): Promise<NotedReturn | null> {
  return izinKeluarCollection.write(async () => {
    const [known] = await izinKeluarCollection.withKeys([localId])
    if (!known) return null
    // Of a student who is out it is a mistaken return that the office took back, or a school's date for "not yet".
    const actualReturnTime = isOut(known) ? time : (known.actualReturnTime ?? time)
    const permit = { ...known, actualReturnTime, status: 'kembali', synced: false }
    await izinKeluarCollection.put(permit)
    return { permit, wasSent: known.synced }
  })
}

/** Fetches the records of other tablets. Throws when the school does not answer with a list. */
export async function mergeServerPermits(api: SchoolApi, db: LocalDatabase, signal: AbortSignal) {
  const applyExitPermits = await exitPermitsAskedNow(db)
  const answer = await api.apiGet('exit-permits', { queryParameters: { type: 'izin_keluar' }, signal })
  const rows = isJsonMap(answer) ? answer.data : answer
  if (!Array.isArray(rows)) throw new TypeError('exit-permits: no list')
  signal.throwIfAborted()
  await applyExitPermits(db, rows)
}
