import DeleteIcon from '@mui/icons-material/DeleteOutlined'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import type { Container } from '@/core/state'
import { confirm } from '@/ui/overlays'
import { useContainer, useNotifier } from '@/ui/state'
import { studentOf } from '../input/change-excuse'
import type { ExcuseList, ExcuseListProvider, ExcuseRecord } from '../input/excuse-list'
import styles from '../input/input.module.css'

interface CancelHaidButtonProps {
  record: ExcuseRecord
  list: ExcuseListProvider
}

export function CancelHaidButton({ record, list }: CancelHaidButtonProps) {
  const container = useContainer()
  const operations = useNotifier(list)
  return (
    <Tooltip title="Batalkan (salah input)" disableInteractive>
      <IconButton
        color="error"
        className={styles.cancel}
        onClick={() => cancelUdzurHaid(container, operations, record)}
      >
        <DeleteIcon />
      </IconButton>
    </Tooltip>
  )
}

async function cancelUdzurHaid(container: Container, list: ExcuseList, record: ExcuseRecord): Promise<void> {
  const isConfirmed = await confirm(container, {
    title: 'Batalkan Catatan Haid?',
    text: `Catatan haid ${studentOf(record)} akan dibatalkan. Pakai hanya bila salah input.`,
    cancel: 'Tidak',
    confirm: 'Ya, Batalkan',
    danger: true,
  })
  if (!isConfirmed) return
  const outcome = { done: 'Catatan haid dibatalkan.', failed: 'Gagal membatalkan' }
  await list.change(record, { batalkan: true }, outcome)
}
