import WalletIcon from '@mui/icons-material/AccountBalanceWalletOutlined'
import AddIcon from '@mui/icons-material/Add'
import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { ListMessage } from '@/ui/lists'
import { useContainer } from '@/ui/state'
import { depositMethodsFor } from '../deposit/deposit'
import { topUpSavings } from '../deposit/top-up'
import type { Student } from '../student'
import type { TabunganAccountModel } from './mutasi'
import styles from './savings.module.css'

interface AccountCardProps {
  account: TabunganAccountModel
  student: Student
}

export function AccountCard({ account, student }: AccountCardProps) {
  const container = useContainer()
  const { accountNumber, currentBalance, isLocked, lockReason } = account
  return (
    <section className={styles.account} aria-label="Rekening tabungan">
      <p>
        <small>Nomor Rekening</small>
        <b>{accountNumber}</b>
      </p>
      <span className={styles.status} data-locked={isLocked}>
        {isLocked ? 'Terblokir' : 'Aktif'}
      </span>
      <p>
        <small>Saldo Tabungan</small>
        <strong>{formatRupiah(currentBalance)}</strong>
      </p>
      {depositMethodsFor(student).length > 0 && (
        <Button
          variant="contained"
          startIcon={<AddIcon />}
          onClick={() => void topUpSavings(container, student)}
        >
          Top Up
        </Button>
      )}
      {isLocked && lockReason && <p className={styles.reason}>Alasan blokir: {lockReason}</p>}
    </section>
  )
}

export const NoAccountCard = ({ student }: { student: Student }) => (
  <ListMessage
    icon={<WalletIcon />}
    title="Belum Memiliki Rekening"
    message={`Santri ${student.name || 'Santri'} belum memiliki rekening tabungan aktif. Silakan hubungi bendahara pesantren.`}
  />
)
