import {
  BukuTamuModel,
  IzinKeluarModel,
  type LocalDatabase,
  matchSantriNoInduk,
  type SantriModel,
} from '@/core/database'
import { applyByLocalId } from './device-records'
import { isObject, ServerRecord } from './server-record'

const TWO_HOURS = 2 * 60 * 60_000
const NAMELESS = 'Santri'

/** Stores the school's exit permits. What the answer leaves out stays as it is stored. */
export async function applyServerExitPermits(
  db: LocalDatabase,
  list: readonly unknown[],
  now = new Date(),
): Promise<void> {
  if (list.length === 0) return
  const { izinKeluarCollection, santriCollection } = db
  let allStudents: Promise<SantriModel[]> | undefined

  /** Two students may share a name: then it names nobody. */
  const findStudentId = async (noInduk: string, name: string): Promise<string> => {
    if (noInduk) {
      const student = await santriCollection.find(matchSantriNoInduk(noInduk)).first()
      return student?.serverId.trim() ?? ''
    }
    if (name === NAMELESS) return ''
    allStudents ??= santriCollection.all()
    const wanted = name.toLowerCase()
    const namesakes = (await allStudents).filter(each => each.nama.trim().toLowerCase() === wanted)
    return namesakes.length === 1 ? (namesakes[0]?.serverId.trim() ?? '') : ''
  }

  await db.write([izinKeluarCollection, santriCollection], async () =>
    applyByLocalId(izinKeluarCollection, list, async (from, localId, old) => {
      const nested = from.value('student')
      const student = new ServerRecord(isObject(nested) ? nested : {})
      const name = from.id('studentName', 'nama_lengkap') || student.id('nama')
      const studentId = from.id('studentId', 'siswaId') || student.id('id') || old?.studentId.trim()
      const exitTime = from.date('exitTime') ?? old?.exitTime ?? now
      const isReturnGiven = from.form('actualReturnTime') !== null
      return IzinKeluarModel.create({
        localId,
        userId: from.form('userId') ?? old?.userId ?? '',
        studentId:
          studentId || (await findStudentId(from.id('studentNoInduk', 'noInduk', 'nis'), name || NAMELESS)),
        studentName: name || old?.studentName || NAMELESS,
        studentKamar:
          from.form('studentKamar', 'nama_kamar') ?? student.form('kamar') ?? old?.studentKamar ?? '-',
        reason: from.form('reason') ?? old?.reason ?? '',
        exitTime,
        estimatedReturnTime:
          from.date('estimatedReturnTime') ??
          old?.estimatedReturnTime ??
          new Date(exitTime.getTime() + TWO_HOURS),
        actualReturnTime: isReturnGiven ? from.date('actualReturnTime') : (old?.actualReturnTime ?? null),
        status: (from.form('status') ?? old?.status ?? 'keluar').toLowerCase(),
        createdAt: exitTime,
        synced: true,
      })
    }),
  )
}

/** Stores the school's guest book. What the answer leaves out stays as it is stored. */
export async function applyServerGuests(
  db: LocalDatabase,
  list: readonly unknown[],
  now = new Date(),
): Promise<void> {
  if (list.length === 0) return
  const { bukuTamuCollection } = db
  await bukuTamuCollection.write(async () =>
    applyByLocalId(bukuTamuCollection, list, (from, localId, old) => {
      const entryTime = from.date('entryTime') ?? old?.entryTime ?? now
      const isExitGiven = from.form('exitTime') !== null
      return BukuTamuModel.create({
        localId,
        userId: from.form('userId') ?? old?.userId ?? '',
        guestName: from.form('guestName') ?? old?.guestName ?? 'Tamu',
        purpose: from.form('purpose') ?? old?.purpose ?? '',
        studentName: from.form('studentName') ?? old?.studentName ?? null,
        entryTime,
        exitTime: isExitGiven ? from.date('exitTime') : (old?.exitTime ?? null),
        createdAt: entryTime,
        synced: true,
      })
    }),
  )
}
