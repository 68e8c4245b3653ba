import { formatRupiahSymbol } from '@/core/numbers'
import { tintOf } from '../pieces'
import styles from './details.module.css'

export interface AmountLine {
  readonly label: string
  /** Rupiah, or what stands in their place. */
  readonly amount: number | string
  /** Comes on top of the rest. */
  readonly isBonus?: boolean
}

interface AmountLinesProps {
  lines: readonly AmountLine[]
  total: { label: string; amount: number }
}

/** What makes up a sum, and the sum. */
export function AmountLines({ lines, total }: AmountLinesProps) {
  return (
    <dl className={styles.amounts}>
      {lines.map(({ label, amount, isBonus }) => {
        const isGain = isBonus && Number(amount) > 0
        return (
          <div key={label}>
            <dt>{label}</dt>
            <dd data-look={isBonus && (isGain ? 'gain' : 'none')} style={tintOf('#1b6e3c')}>
              {isGain && '+'}
              {typeof amount === 'string' ? amount : formatRupiahSymbol(amount)}
            </dd>
          </div>
        )
      })}
      <div className={styles.total}>
        <dt>{total.label}</dt>
        <dd>{formatRupiahSymbol(total.amount)}</dd>
      </div>
    </dl>
  )
}
