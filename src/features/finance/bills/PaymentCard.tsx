import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import { formatRupiah } from '@/core/numbers'
import { ListCard } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { Amount } from '../Amount'
import type { PembayaranModel } from './bills'
import { showPaymentDetail } from './sheets'
import { billStatuses } from './statuses'

const { color } = billStatuses.LUNAS

export function PaymentCard({ payment }: { payment: PembayaranModel }) {
  const container = useContainer()
  const { receiptNumber, paymentDate, paymentMethod, paymentStatus, totalPayment } = payment
  return (
    <ListCard
      lead={
        <IconTile size={36} color={color}>
          <CheckIcon />
        </IconTile>
      }
      title={receiptNumber}
      text={`${paymentDate} • ${paymentMethod ?? 'Tunai'}`}
      trailing={<Amount text={formatRupiah(totalPayment)} color={color} note={paymentStatus ?? 'Verified'} />}
      onOpen={() => showPaymentDetail(container, payment)}
    />
  )
}
