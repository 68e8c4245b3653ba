import BusinessIcon from '@mui/icons-material/BusinessOutlined'
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import SortIcon from '@mui/icons-material/Sort'
import { formatWib, toWib } from '@/core/time'
import { ListContent } from '@/ui/lists'
import { useContainer, usePart, useWatch } from '@/ui/state'
import { type AlpaRecap, currentPeriodeAlpa } from './alpa-recap'
import type { AttendanceHistory } from './attendance-history'
import styles from './history.module.css'
import { minAlpaFor, periodeAlpaLabels, periodeLabel } from './periods'
import { pickAsrama } from './pickers'
import { FilterChipButton, RiwayatMessageBox } from './pieces'
import { RekapAlpaRowCard } from './RekapAlpaRowCard'
import { sortRekapAlpa, urutAlpaLabels } from './recap-entries'
import { choosePeriodeAlpa, kindOf, pickUrutAlpa } from './recap-pickers'
import rowStyles from './rows.module.css'

export function RecapTab({ history, recap }: { history: AttendanceHistory; recap: AlpaRecap }) {
  const container = useContainer()
  const state = useWatch(recap.stateAtom)
  const asramaFilter = usePart(history.stateAtom, each => each.asramaFilter)
  const { urutAlpa, recapRows, recapLoadedAt, recapLoading, recapFailed } = state
  const periode = currentPeriodeAlpa(state, toWib())
  const kind = kindOf(state.periode)
  const minAlpa = minAlpaFor(periode)
  const shown = sortRekapAlpa(
    (recapRows ?? []).filter(each => asramaFilter === null || each.namaAsrama === asramaFilter),
    urutAlpa,
  )
  return (
    <>
      <p className={styles.summary} role="status">
        {recapRows && `${shown.length} santri · `}
        {minAlpa}+ Alpa
        {recapLoadedAt && ` · diperbarui ${formatWib(recapLoadedAt, 'HH:mm')}`}
      </p>
      <div className={styles.recapButtons}>
        <FilterChipButton
          icon={<CalendarIcon />}
          label={`${periodeAlpaLabels[kind]}  ·  ${periodeLabel(periode)}`}
          active={kind !== 'sepuluhHari'}
          onClick={() => choosePeriodeAlpa(container, recap)}
        />
        <FilterChipButton
          icon={<SortIcon />}
          label={urutAlpaLabels[urutAlpa]}
          active={urutAlpa !== 'terbanyak'}
          onClick={() => pickUrutAlpa(container, recap)}
        />
        <FilterChipButton
          icon={<BusinessIcon />}
          label={asramaFilter ?? 'Asrama'}
          active={asramaFilter !== null}
          onClick={() => pickAsrama(container, history, recap)}
        />
      </div>
      <ListContent
        count={recapLoading ? 0 : shown.length}
        isLoading={recapLoading}
        failure={recapFailed && 'Laporan gagal dimuat. Periksa internet lalu coba lagi.'}
        onRetry={() => recap.loadAlpaRecap({ force: true })}
        empty={
          recapRows && <RiwayatMessageBox text={`Tidak ada santri dengan ${minAlpa} Alpa atau lebih.`} />
        }
      >
        <ul className={rowStyles.rows}>
          {shown.map((entry, index) => (
            <RekapAlpaRowCard key={entry.nis || index} entry={entry} />
          ))}
        </ul>
      </ListContent>
    </>
  )
}
