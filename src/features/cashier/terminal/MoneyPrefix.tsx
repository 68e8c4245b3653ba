import PaymentsIcon from '@mui/icons-material/PaymentsOutlined'
import styles from './terminal.module.css'

/** Stands in a field before an amount. */
export function MoneyPrefix() {
  return (
    <span className={styles.prefix}>
      <PaymentsIcon /> Rp
    </span>
  )
}
