import ChevronIcon from '@mui/icons-material/ChevronRight'
import ErrorIcon from '@mui/icons-material/ErrorOutlineOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { type ProfileKpiBreakdownItem, profileKpiProvider } from '@/core/kpi'
import { roundHalfAway } from '@/core/numbers'
import { useMayOpen } from '@/ui/open-page'
import { pageStackProvider } from '@/ui/pages'
import { Bar } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import { EstimatedIncomeBreakdown } from './EstimatedIncomeBreakdown'
import styles from './guard.module.css'
import { kpiItemIcon } from './kpi-item-icon'
import { scoreLabel, toneOf } from './rules'

/** How a guard does this month, and what it will pay. */
export function GuardKpi() {
  const kpi = useWatch(profileKpiProvider)
  const notifier = useNotifier(profileKpiProvider)
  return (
    <>
      {kpi.loading && kpi.kpiBreakdown.length === 0 && (
        <CircularProgress className={styles.loading} aria-label="Memuat data KPI" />
      )}
      {kpi.error !== null && (
        <section className={styles.failure} role="alert">
          <ErrorIcon />
          <strong>Gagal memuat data KPI</strong>
          <p>{kpi.error}</p>
          <Button
            variant="outlined"
            color="error"
            startIcon={<RefreshIcon />}
            onClick={() => void notifier.loadProfileKpi()}
          >
            Coba Lagi
          </Button>
        </section>
      )}
      {kpi.currentKpiScore !== null && <TotalScore score={kpi.currentKpiScore} />}
      {kpi.kpiBreakdown.length > 0 && (
        <section className={styles.card}>
          <h2>DETAIL KINERJA BULAN INI</h2>
          <ul className={styles.parts}>
            {kpi.kpiBreakdown.map((item, position) => (
              <KpiBreakdownRow key={position} item={item} />
            ))}
          </ul>
        </section>
      )}
      <EstimatedIncomeBreakdown kpi={kpi} />
    </>
  )
}

function TotalScore({ score }: { score: number }) {
  const pages = useNotifier(pageStackProvider)
  const mayOpen = useMayOpen()('/kpi_saya')
  return (
    <button
      type="button"
      className={styles.total}
      disabled={!mayOpen}
      onClick={() => void pages.push('/kpi_saya')}
    >
      <span className={styles.totalTitle}>
        SKOR KPI TOTAL
        {mayOpen && <ChevronIcon />}
      </span>
      <span className={styles.score}>{roundHalfAway(score)}%</span>
      <span className={styles.badge}>{scoreLabel(score)}</span>
    </button>
  )
}

function KpiBreakdownRow({ item }: { item: ProfileKpiBreakdownItem }) {
  const { icon, label, score, weight, count, unit } = item
  return (
    <li className={styles.part} data-tone={toneOf(score)}>
      {kpiItemIcon(icon)}
      <strong>{label}</strong>
      <span className={styles.weight}>
        {roundHalfAway(score)}% (Bobot: {weight}%)
      </span>
      <Bar share={score / 100} />
      <small>
        Jumlah: {count} {unit}
      </small>
    </li>
  )
}
