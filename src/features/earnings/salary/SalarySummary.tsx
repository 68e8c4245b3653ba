import ChevronIcon from '@mui/icons-material/ChevronRight'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import MedalIcon from '@mui/icons-material/WorkspacePremiumOutlined'
import { estimateIncome, gradeLabel, type ProfileKpiState } from '@/core/kpi'
import { formatRupiahSymbol, roundHalfAway } from '@/core/numbers'
import { AmountLines } from '@/ui/details'
import { RefreshFailure } from '@/ui/lists'
import { ColorTag, IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import shared from '../earnings.module.css'
import { Notice } from '../Notice'
import { formatKpiPeriod } from '../period'
import { showIncentiveTiers } from './IncentiveTierTable'
import { hasNoShift, payLines } from './pay'
import styles from './salary.module.css'
import { tierRows } from './tiers'

/** What the running month would pay if it ended now, and why. */
export function SalarySummary({ kpi, onRetry }: { kpi: ProfileKpiState; onRetry: () => void }) {
  const { currentKpiScore: score, kpiGrade: grade, kpiTierLabel, periodMonth } = kpi
  const income = estimateIncome(kpi)
  const isEmpty = hasNoShift(kpi) || (!income && kpi.isPayAnswered)
  const isKnown = income !== null || kpi.isPayAnswered
  const percent = score === null ? null : `${roundHalfAway(score)}%`
  const reason = [grade && `Grade ${grade}`, percent].filter(Boolean).join(' - ')
  return (
    <section className={shared.card} aria-label="Estimasi pendapatan">
      <header className={styles.header}>
        <p className={shared.caption}>ESTIMASI PENDAPATAN</p>
        <h2>{periodMonth ? formatKpiPeriod(periodMonth) : 'Bulan Berjalan'}</h2>
        {isKnown && (
          <ColorTag
            label={isEmpty ? 'Belum Ada Shift' : 'Aktif'}
            color={isEmpty ? '#B26A00' : 'var(--brand)'}
          />
        )}
        {grade && (
          <p className={styles.grade}>
            <ColorTag label={`Grade ${grade}`} color="var(--brand)" />
            {kpiTierLabel ?? gradeLabel(grade)}
          </p>
        )}
      </header>
      <hr className={styles.rule} />
      {!isKnown && <RefreshFailure message="Estimasi gaji belum dapat dimuat." onRetry={onRetry} />}
      {income && (
        <AmountLines
          lines={payLines(income, reason ? `Insentif KPI (${reason})` : 'Insentif KPI')}
          total={{ label: 'Total Estimasi Gaji', amount: income.total }}
        />
      )}
      <TierLink kpi={kpi} />
      {isKnown && (
        <Notice icon={<InfoIcon />}>
          {isEmpty
            ? 'Belum ada aktivitas shift di bulan berjalan. Estimasi honor bertambah secara otomatis setiap absensi dinas shift tercatat.'
            : `Angka di atas merupakan estimasi berjalan berdasarkan KPI${percent ? ` (${percent})` : ''} dan aktivitas shift terkini. Nilai final akan disahkan di akhir periode payroll.`}
        </Notice>
      )}
    </section>
  )
}

function TierLink({ kpi: { incentiveTiers, currentKpiScore } }: { kpi: ProfileKpiState }) {
  const container = useContainer()
  const rows = tierRows(incentiveTiers, currentKpiScore)
  const [best] = rows
  if (!best) return null
  return (
    <button type="button" className={styles.link} onClick={() => showIncentiveTiers(container, rows)}>
      <IconTile size={40}>
        <MedalIcon />
      </IconTile>
      <span>
        <b>Tabel Skema Insentif Bulanan</b>
        Target Grade {best.grade} ({formatRupiahSymbol(best.incentive)}) s/d Grade E
      </span>
      <ChevronIcon />
    </button>
  )
}
