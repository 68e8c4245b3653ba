import CheckIcon from '@mui/icons-material/Check'
import { formatRupiahSymbol } from '@/core/numbers'
import { ListCard } from '@/ui/lists'
import { ColorTag, IconTile } from '@/ui/pieces'
import type { PosTransactionModel } from '../pos-transaction'
import styles from './history.module.css'
import { formatTransactionTime } from './pos-transactions'

export function TransactionCard({ transaction }: { transaction: PosTransactionModel }) {
  const { transactionNumber, transactionTime, studentName, studentNis, merchantName, typeName } = transaction
  const amount = transaction.debit && transaction.debit > 0 ? transaction.debit : transaction.credit
  return (
    <ListCard
      lead={
        <IconTile size={40}>
          <CheckIcon />
        </IconTile>
      }
      title={transactionNumber || '-'}
      text={formatTransactionTime(transactionTime)}
      trailing={<b className={styles.amount}>{formatRupiahSymbol(amount)}</b>}
    >
      <div className={styles.parties}>
        <p>
          <small>Siswa</small>
          <b>{studentName}</b>
          <small>NIS: {studentNis}</small>
        </p>
        <p>
          <small>Merchant</small>
          <span>{merchantName}</span>
          <ColorTag label={typeName} color="#286958" />
        </p>
      </div>
    </ListCard>
  )
}
