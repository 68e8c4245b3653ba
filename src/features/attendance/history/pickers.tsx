import type { KegiatanAbsensiModel } from '@/core/database'
import type { Container } from '@/core/state'
import { toWib, WibTime } from '@/core/time'
import { ChoiceSheet } from '@/ui/choice-sheet'
import { pickDateRange } from '@/ui/date-range'
import { type Close, overlaysProvider } from '@/ui/overlays'
import type { AlpaRecap } from './alpa-recap'
import type { AttendanceHistory } from './attendance-history'
import { asramaOptions } from './filter'

/** Before it the school has no records. */
export const FIRST_DAY = new WibTime(2024, 1, 1)

interface PickerProps<T> {
  current: T
  close: Close<T>
}

export async function pickHistoryDateRange(container: Container, history: AttendanceHistory): Promise<void> {
  const { rangeStart: from, rangeEnd: to } = history.state
  const range = await pickDateRange(container, { first: FIRST_DAY, last: toWib(), initial: { from, to } })
  if (range) history.setRange({ rangeStart: range.from, rangeEnd: range.to })
}

export async function pickKegiatan(container: Container, history: AttendanceHistory): Promise<void> {
  const { activities, kegiatanId } = history.state
  const chosen = await container
    .get(overlaysProvider.notifier)
    .sheet<string | null>(
      close => <KegiatanPickerSheet activities={activities} current={kegiatanId} close={close} />,
      { label: 'Pilih Kegiatan' },
    )
  if (chosen !== undefined) history.setRange({ kegiatanId: chosen })
}

function KegiatanPickerSheet({
  activities,
  ...picker
}: PickerProps<string | null> & { activities: readonly KegiatanAbsensiModel[] }) {
  const choices = activities.map(each => ({
    value: each.serverId,
    label: each.namaKegiatan,
    detail: `${each.jamMulai} - ${each.jamSelesai} WIB • ${each.kategori}`,
  }))
  return (
    <ChoiceSheet
      {...picker}
      title="Pilih Kegiatan"
      choices={[{ value: null, label: 'Semua Kegiatan' }, ...choices]}
      reset={picker.current === null ? undefined : { label: 'Reset Filter', value: null }}
      note={choices.length === 0 && 'Tidak ada kegiatan khusus terjadwal hari ini.'}
    />
  )
}

/** The chosen dormitory applies to both tabs. */
export async function pickAsrama(
  container: Container,
  history: AttendanceHistory,
  recap: AlpaRecap,
): Promise<void> {
  const { rows, asramaFilter } = history.state
  const names = asramaOptions(rows, recap.state.recapRows ?? [])
  const chosen = await container
    .get(overlaysProvider.notifier)
    .sheet<string | null>(close => <AsramaPickerSheet names={names} current={asramaFilter} close={close} />, {
      label: 'Pilih Asrama',
    })
  if (chosen !== undefined) history.setFilter({ asramaFilter: chosen })
}

function AsramaPickerSheet({ names, ...picker }: PickerProps<string | null> & { names: readonly string[] }) {
  return (
    <ChoiceSheet
      {...picker}
      title="Pilih Asrama"
      choices={[{ value: null, label: 'Semua Asrama' }, ...names.map(value => ({ value, label: value }))]}
      note={names.length === 0 && 'Data asrama belum tersedia (butuh internet).'}
    />
  )
}
