import { tintOf } from '@/ui/pieces'
import styles from './finance.module.css'

interface AmountProps {
  text: string
  color?: string
  note?: string
}

export function Amount({ text, color, note }: AmountProps) {
  return (
    <span className={styles.amount} style={tintOf(color)}>
      <b>{text}</b>
      {note && <small>{note}</small>}
    </span>
  )
}
