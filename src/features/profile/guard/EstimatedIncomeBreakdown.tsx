import type { ProfileKpiState } from '@/core/kpi'
import { groupThousands, roundHalfAway } from '@/core/numbers'
import styles from './guard.module.css'
import { estimateIncome } from './rules'

export function EstimatedIncomeBreakdown({ kpi }: { kpi: ProfileKpiState }) {
  const { shifts, base, bonus } = estimateIncome(kpi)
  return (
    <section className={styles.card}>
      <h2>ESTIMASI PENDAPATAN BULAN INI</h2>
      <dl className={styles.income}>
        <div>
          <dt>Total Akumulasi Shift{shifts < 1 ? '' : ` (${shifts} Shift)`}</dt>
          <dd>Rp {groupThousands(base)}</dd>
        </div>
        <div>
          <dt>Insentif KPI & Bonus ({roundHalfAway(kpi.currentKpiScore ?? 0)}%)</dt>
          <dd className={bonus > 0 ? styles.gain : styles.none}>
            {bonus > 0 ? `+Rp ${groupThousands(bonus)}` : 'Rp 0'}
          </dd>
        </div>
        <div className={styles.sum}>
          <dt>Total Estimasi Pendapatan</dt>
          <dd>Rp {groupThousands(base + bonus)}</dd>
        </div>
      </dl>
      <p className={styles.footnote}>
        * Nilai di atas merupakan estimasi berdasarkan pencapaian KPI berjalan. Pendapatan final dihitung di
        akhir periode payroll.
      </p>
    </section>
  )
}
