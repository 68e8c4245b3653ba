import { type Period, periodeFilters, periodeLabel, toWib, WibTime } from '@/core/time'
import { pickDateRange } from '../date-range'
import { ChoiceChip, Strip } from '../pieces'
import { useContainer } from '../state'

interface PeriodChipsProps {
  /** The title of the calendar in which the days are picked. */
  title: string
  period: Period
  onPeriod: (period: Period) => void
}

export function PeriodChips({ title, period, onPeriod }: PeriodChipsProps) {
  const container = useContainer()

  const pickDays = async () => {
    const today = toWib().startOfDay()
    const rentang = await pickDateRange(container, {
      title,
      confirm: 'Terapkan',
      first: new WibTime(today.year - 2),
      last: new WibTime(today.year + 1),
      initial: period.rentang ?? { from: today.plusDays(-6), to: today },
    })
    if (rentang) onPeriod({ periode: 'rentang', rentang })
  }

  return (
    <Strip label="Periode">
      {periodeFilters.map(periode => (
        <ChoiceChip
          key={periode}
          label={periodeLabel(periode, period)}
          selected={periode === period.periode}
          onClick={() =>
            periode === 'rentang' ? void pickDays() : onPeriod({ periode, rentang: period.rentang })
          }
        />
      ))}
    </Strip>
  )
}
