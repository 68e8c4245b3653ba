import { formatRupiahSymbol } from '@/core/numbers'
import { tintOf } from '../pieces'
import styles from './details.module.css'

export interface AmountLine {
  readonly label: string
  /** In rupiah, or a text in place of an amount. */
  readonly amount: number | string
  /** Adds to the sum, and is shown with a plus. */
  readonly isBonus?: boolean
}

interface AmountLinesProps {
  lines: readonly AmountLine[]
  total: { label: string; amount: number }
}

/** The parts of a sum, and the sum below them. */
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
