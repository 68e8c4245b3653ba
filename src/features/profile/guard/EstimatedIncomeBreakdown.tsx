import { type EstimatedIncome, estimateIncome, type ProfileKpiState } from '@/core/kpi'
import { roundHalfAway } from '@/core/numbers'
import { AmountLines } from '@/ui/details'
import styles from './guard.module.css'

/** Nothing while the school has said nothing about the pay. */
export function EstimatedIncomeBreakdown({ kpi }: { kpi: ProfileKpiState }) {
  const income = estimateIncome(kpi)
  if (!income) return null
  const { base, bonus, total } = income
  return (
    <section className={styles.card}>
      <h2>ESTIMASI PENDAPATAN BULAN INI</h2>
      <AmountLines
        lines={[
          { label: `Total Akumulasi Shift${shiftCount(income)}`, amount: base },
          {
            label: `Insentif KPI & Bonus (${roundHalfAway(kpi.currentKpiScore ?? 0)}%)`,
            amount: bonus,
            isBonus: true,
          },
        ]}
        total={{ label: 'Total Estimasi Pendapatan', amount: total }}
      />
      <p className={styles.footnote}>
        * Nilai di atas merupakan estimasi berdasarkan pencapaian KPI berjalan. Pendapatan final dihitung di
        akhir periode payroll.
      </p>
    </section>
  )
}

function shiftCount({ shifts }: EstimatedIncome): string {
  const count = shifts ? shifts.morningCount + shifts.nightCount : 0
  return count > 0 ? ` (${count} Shift)` : ''
}
