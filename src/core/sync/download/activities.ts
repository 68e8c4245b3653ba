import { ApiException } from '@/core/api/contract'
import { KegiatanAbsensiModel, type LocalDatabase } from '@/core/database'
import { asJsonMap, isJsonMap } from '@/core/json'
import { formatClock, weekDays } from '@/core/time'
import type { DownloadContext } from '../contract'
import { writeOwned } from './run'
import { ServerRecord, UnreadableValue } from './server-record'

/**
 * Fetches the activities at which attendance is taken. False when they did not come: the stored ones go on serving.
 */
export async function downloadActivityDefinitions(context: DownloadContext): Promise<boolean> {
  try {
    const answer = await context.api.apiGet('absensi/kegiatan', {
      extras: { skipAuthError: true },
      signal: context.scope.signal,
    })
    const list = isJsonMap(answer) ? answer.data : answer
    if (!Array.isArray(list)) return false
    const { database } = context.db
    await writeOwned(context, [database.kegiatanAbsensiCollection], async () =>
      kegiatanFromServerMap(database, list),
    )
    return true
  } catch (error) {
    // This person has no right to the activities, so they count as arrived.
    return error instanceof ApiException && error.statusCode === 403
  }
}

/** Makes the stored activities equal to the school's list. One that cannot be read stays as it was. */
export async function kegiatanFromServerMap(
  { kegiatanAbsensiCollection: activities }: LocalDatabase,
  list: readonly unknown[],
  now = new Date(),
): Promise<void> {
  const unreadable: unknown[] = []
  await activities.write(async () => {
    const stored = await activities.all()
    const known = new Map(stored.map(each => [each.serverId, each]))
    const listed = new Map<string, KegiatanAbsensiModel>()
    for (const element of list) {
      const from = new ServerRecord(asJsonMap(element))
      const serverId = from.id('id')
      if (!serverId) continue
      const old = known.get(serverId)
      try {
        listed.set(serverId, readActivity(from, serverId, old, now))
      } catch (error) {
        unreadable.push(error)
        if (old) listed.set(serverId, old)
      }
    }
    if (list.length > 0 && listed.size === 0) throw new UnreadableValue('absensi/kegiatan', list[0])
    const gone = stored.filter(each => each.serverId && !listed.has(each.serverId))
    await activities.delete(gone.map(each => each.id))
    await activities.putAll([...listed.values()])
  })
  if (unreadable.length > 0) console.warn('⚠️ [SYNC] Activities were skipped:', ...unreadable)
}

function readActivity(
  from: ServerRecord,
  serverId: string,
  old: KegiatanAbsensiModel | undefined,
  now: Date,
): KegiatanAbsensiModel {
  const days = from.value('hariAktif')
  const hariAktif = Array.isArray(days) && days.length > 0 ? days.map(String) : (old?.hariAktif ?? [])
  const isTrue = (key: 'isShalat' | 'bebasHaid') => {
    const value = from.value(key)
    return value === undefined ? (old?.[key] ?? false) : value === true
  }
  const activity = KegiatanAbsensiModel.whole({
    serverId,
    hariAktif: hariAktif.length > 0 ? hariAktif : [...weekDays],
    namaKegiatan: from.text('namaKegiatan') ?? '',
    kategori: from.text('kategori') ?? '',
    jamMulai: formatClock(from.text('jamMulai') ?? '00:00'),
    jamSelesai: formatClock(from.text('jamSelesai') ?? '23:59'),
    batasTerlambat: from.integer('batasTerlambat') ?? 15,
    isShalat: isTrue('isShalat'),
    bebasHaid: isTrue('bebasHaid'),
    peserta: readPeserta(from.form('peserta') ?? old?.peserta),
    updatedAt: now,
  })
  return old ? { ...activity, id: old.id } : activity
}

function readPeserta(value: string | undefined): string {
  const peserta = value?.trim().toUpperCase() ?? ''
  return ['PUTRA', 'PUTRI'].includes(peserta) ? peserta : 'SEMUA'
}
