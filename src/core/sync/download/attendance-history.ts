import {
  type AbsensiModel,
  matchSantriServerId,
  type SantriModel,
  type Stored,
  withoutFace,
} from '@/core/database'
import { absensiFromServerMap, attendanceDayKey, textOf } from '../wire'
import { applyChange, type Change, matchStored } from './renew'
import { type DownloadRun, readList } from './run'
import { isObject } from './server-record'
import { MANY, type Step, uniqueRecords } from './steps'

/** `received` holds the students of the same answer, who may not be stored yet. */
export async function attendanceStep(
  run: DownloadRun,
  received: ReadonlyMap<string, SantriModel>,
): Promise<Step | null> {
  const { absensiCollection, santriCollection } = run.context.db.database
  const ids = new Set<string>()
  for (const each of Array.isArray(run.data.absensiHistory) ? run.data.absensiHistory : []) {
    const id = isObject(each) ? textOf(each.santriId, each.siswaId, each.santriServerId) : ''
    if (id && !received.has(id)) ids.add(id)
  }
  const stored =
    ids.size > MANY
      ? await santriCollection.find(withoutFace).all()
      : await santriCollection.withKeys([...ids])
  const students = new Map([...stored.map(each => [each.serverId, each] as const), ...received])

  const list = readList(run, 'absensiHistory', 'localId', from => absensiFromServerMap(from.source, students))
  if (!list) return null
  const { records, unreadable } = list
  const replace = run.full && !run.incomplete.has('absensiHistory')

  const readStored = async () => {
    if (replace || records.length > MANY) return absensiCollection.all()
    const santri = new Set(records.map(each => each.santriServerId).filter(Boolean))
    const found = await Promise.all([
      absensiCollection.withKeys(records.map(each => each.localId)),
      ...[...santri].map(id => absensiCollection.find(matchSantriServerId(id)).all()),
    ])
    return uniqueRecords(found.flat())
  }
  return {
    collections: [absensiCollection],
    async write() {
      const keeps = (each: AbsensiModel) => unreadable.has(each.localId)
      await applyChange(
        absensiCollection,
        mergeAttendanceHistory(records, await readStored(), { replace, keeps }),
      )
    },
  }
}

const dayKey = ({ kegiatanServerId, santriServerId, waktuScan }: AbsensiModel) =>
  attendanceDayKey(kegiatanServerId, santriServerId, waktuScan)

/** What a scan on this device proves; "Alpa" only says that the school has not heard of one. */
const ATTENDED = ['Hadir', 'Terlambat']

interface Rules {
  /** The list is the whole history: what the school had confirmed before goes. */
  readonly replace: boolean
  readonly keeps: (stored: Stored<AbsensiModel>) => boolean
}

/**
 * Lays the school's attendance over this device's: one record for each student, activity and day. A scan that
 * waits for its upload gives way only to an attendance that the school has too.
 */
export function mergeAttendanceHistory(
  downloaded: readonly AbsensiModel[],
  stored: readonly Stored<AbsensiModel>[],
  { replace, keeps }: Rules,
): Change<AbsensiModel> {
  const records = firstOfEach(firstOfEach(downloaded, dayKey), record => record.localId)
  const matches = matchStored(records, stored, [record => record.localId, dayKey])
  const put = records.filter(record => {
    const old = matches.get(record)
    return !old || old.synced || ATTENDED.includes(record.status)
  })
  for (const record of put) {
    const old = matches.get(record)
    if (old) inherit(record, old, !replace || !old.synced)
  }
  const renewed = new Set(matches.values())
  const gone = replace ? stored.filter(each => each.synced && (renewed.has(each) || !keeps(each))) : []
  return { clear: false, remove: gone.map(each => each.id), put }
}

function inherit(record: AbsensiModel, old: Stored<AbsensiModel>, takesPlace: boolean) {
  if (takesPlace) {
    record.id = old.id
    record.localId = old.localId || record.localId
  }
  record.rfidUid = old.rfidUid || record.rfidUid
  record.namaSantri ||= old.namaSantri
  record.namaKamar ||= old.namaKamar
  record.faceSnapshot = old.faceSnapshot || record.faceSnapshot
  record.faceSimilarity ??= old.faceSimilarity
  record.verificationMethod ??= old.verificationMethod
  record.fromServer = old.fromServer
}

function firstOfEach(records: readonly AbsensiModel[], key: (record: AbsensiModel) => string | null) {
  const seen = new Set<string>()
  return records.filter(record => {
    const value = key(record)
    if (value === null) return true
    return !seen.has(value) && Boolean(seen.add(value))
  })
}
