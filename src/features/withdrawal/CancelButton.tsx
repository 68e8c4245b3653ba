import CancelIcon from '@mui/icons-material/CancelOutlined'
import Button from '@mui/material/Button'
import { useNotifier, useWatch } from '@/ui/state'
import { withdrawalsProvider } from './withdrawals'

interface CancelButtonProps {
  id: string
  nama: string
  status: string
  onCancelled?: () => void
}

export function CancelButton({ id, nama, status, onCancelled }: CancelButtonProps) {
  const { isBusy } = useWatch(withdrawalsProvider)
  const withdrawals = useNotifier(withdrawalsProvider)
  return (
    <Button
      color="error"
      size="small"
      startIcon={<CancelIcon />}
      disabled={isBusy}
      aria-label={`Batalkan boyong ${nama}`}
      onClick={async () => {
        if (await withdrawals.confirmBoyongCancel(id, nama, status)) onCancelled?.()
      }}
    >
      Batalkan
    </Button>
  )
}
