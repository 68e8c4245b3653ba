import ChevronIcon from '@mui/icons-material/ChevronRight'
import Button from '@mui/material/Button'
import { formatRupiah } from '@/core/numbers'
import { ListCard } from '@/ui/lists'
import { tintOf } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import type { TagihanModel } from './bills'
import styles from './bills.module.css'
import { StatusPill } from './StatusPill'
import { showBillDetail, showOnlinePaymentInfo } from './sheets'
import { billStatuses } from './statuses'

export function BillCard({ bill }: { bill: TagihanModel }) {
  const container = useContainer()
  const { categoryName, subtitle, status, finalAmount, remainingAmount, dueDate } = bill
  const isPaid = status === 'LUNAS'
  return (
    <ListCard
      title={categoryName ?? 'Tagihan Pesantren'}
      text={subtitle}
      trailing={<StatusPill {...billStatuses[status]} />}
      onOpen={() => void showBillDetail(container, bill)}
    >
      <div
        className={styles.owed}
        style={tintOf(isPaid ? 'var(--text-primary)' : billStatuses[status].color)}
      >
        <p>
          {isPaid ? 'Total Tagihan' : 'Sisa Tagihan'}
          <b>{formatRupiah(isPaid ? finalAmount : remainingAmount)}</b>
          {dueDate !== '-' && <span>Jatuh tempo: {dueDate}</span>}
        </p>
        {isPaid ? (
          <ChevronIcon />
        ) : (
          <Button variant="contained" onClick={() => showOnlinePaymentInfo(container, bill)}>
            Bayar
          </Button>
        )}
      </div>
    </ListCard>
  )
}
