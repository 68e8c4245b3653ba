import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import EditCalendarIcon from '@mui/icons-material/EditCalendarOutlined'
import type { Container } from '@/core/state'
import { toWib } from '@/core/time'
import { ChoiceSheet } from '@/ui/choice-sheet'
import { pickDateRange } from '@/ui/date-range'
import { type Close, overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import { type AlpaRecap, type AlpaRecapState, currentPeriodeAlpa } from './alpa-recap'
import {
  LONGEST_PERIOD,
  minAlpaFor,
  PeriodeAlpa,
  type PeriodeAlpaKind,
  periodeAlpaFor,
  periodeAlpaLabels,
  periodeLabel,
} from './periods'
import { FIRST_DAY } from './pickers'
import { type UrutAlpa, urutAlpaLabels } from './recap-entries'

export async function pickUrutAlpa(container: Container, recap: AlpaRecap): Promise<void> {
  const chosen = await container
    .get(overlaysProvider.notifier)
    .sheet<UrutAlpa>(close => <UrutAlpaSheet current={recap.state.urutAlpa} close={close} />, {
      label: 'Urutkan',
    })
  if (chosen) recap.setOrder(chosen)
}

function UrutAlpaSheet(picker: { current: UrutAlpa; close: Close<UrutAlpa> }) {
  const orders = Object.keys(urutAlpaLabels) as UrutAlpa[]
  return (
    <ChoiceSheet
      {...picker}
      title="Urutkan"
      choices={orders.map(value => ({ value, label: urutAlpaLabels[value] }))}
    />
  )
}

export async function choosePeriodeAlpa(container: Container, recap: AlpaRecap): Promise<void> {
  const { periode } = recap.state
  const kind = await container
    .get(overlaysProvider.notifier)
    .sheet<PeriodeAlpaKind>(close => <PeriodeAlpaSheet periode={periode} close={close} />, {
      label: 'Pilih Periode',
    })
  if (kind !== 'pilihSendiri') {
    if (kind) recap.setPeriode(kind)
    return
  }
  const today = toWib()
  const { start, end } = currentPeriodeAlpa(recap.state, today)
  const range = await pickDateRange(container, {
    first: FIRST_DAY,
    last: today,
    initial: { from: start, to: end },
    title: `Pilih tanggal (paling lama ${LONGEST_PERIOD} hari)`,
    confirm: 'Terapkan',
  })
  if (!range) return
  const chosen = PeriodeAlpa.pilih(range.from, range.to)
  if (chosen.start > range.from) {
    container
      .get(snackbarsProvider.notifier)
      .show(`Paling lama ${LONGEST_PERIOD} hari. Dipakai ${periodeLabel(chosen)}.`)
  }
  recap.setPeriode(chosen)
}

interface PeriodeAlpaSheetProps extends Pick<AlpaRecapState, 'periode'> {
  close: Close<PeriodeAlpaKind>
}

function PeriodeAlpaSheet({ periode, close }: PeriodeAlpaSheetProps) {
  const now = toWib()
  const own = typeof periode === 'string' ? null : periode
  const choices = (Object.keys(periodeAlpaLabels) as PeriodeAlpaKind[]).map(value => {
    const of = value === 'pilihSendiri' ? own : periodeAlpaFor(value, now)
    return {
      value,
      label: periodeAlpaLabels[value],
      detail: of ? `${periodeLabel(of)} · ${minAlpaFor(of)}+ Alpa` : `Paling lama ${LONGEST_PERIOD} hari`,
      icon: value === 'pilihSendiri' ? <EditCalendarIcon /> : <CalendarIcon />,
    }
  })
  return <ChoiceSheet title="Pilih Periode" choices={choices} current={kindOf(periode)} close={close} />
}

export const kindOf = (periode: AlpaRecapState['periode']): PeriodeAlpaKind =>
  typeof periode === 'string' ? periode : 'pilihSendiri'
