import { toWib, WibTime } from '@/core/time'
import { pickDateRange } from '@/ui/date-range'
import { ChoiceChip, Strip } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { labelRentang, type MutasiFilter, type PeriodeFilterTabungan, periodeLabels } from './mutasi'

interface PeriodChipsProps {
  filter: MutasiFilter
  onFilter: (filter: MutasiFilter) => void
}

export function PeriodChips({ filter, onFilter }: PeriodChipsProps) {
  const container = useContainer()

  const pilihRentangMutasi = async () => {
    const today = toWib().startOfDay()
    const rentang = await pickDateRange(container, {
      title: 'Pilih Rentang Tanggal Mutasi',
      confirm: 'Terapkan',
      first: new WibTime(today.year - 2),
      last: new WibTime(today.year + 1),
      initial: filter.rentang ?? { from: today.plusDays(-6), to: today },
    })
    if (rentang) onFilter({ ...filter, periode: 'rentang', rentang })
  }

  const periods = Object.keys(periodeLabels) as PeriodeFilterTabungan[]
  return (
    <Strip label="Periode">
      {periods.map(periode => (
        <ChoiceChip
          key={periode}
          label={periode === 'rentang' ? labelRentang(filter) : periodeLabels[periode]}
          selected={periode === filter.periode}
          onClick={() =>
            periode === 'rentang' ? void pilihRentangMutasi() : onFilter({ ...filter, periode })
          }
        />
      ))}
    </Strip>
  )
}
