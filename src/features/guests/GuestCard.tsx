import PurposeIcon from '@mui/icons-material/AssignmentOutlined'
import EntryIcon from '@mui/icons-material/LoginOutlined'
import ExitIcon from '@mui/icons-material/LogoutOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import StudentIcon from '@mui/icons-material/SchoolOutlined'
import Button from '@mui/material/Button'
import type { BukuTamuModel } from '@/core/database'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { labelValueRow, StatusTag, toneColours } from '@/ui/monitoring'
import { confirm } from '@/ui/overlays'
import { IconTile } from '@/ui/pieces'
import { useContainer, useNotifier } from '@/ui/state'
import { guestBookProvider } from './guest-book'

const clock = (time: Date) => formatWib(time, 'dd MMM, HH:mm')

export function GuestCard({ guest }: { guest: BukuTamuModel }) {
  const container = useContainer()
  const guestBook = useNotifier(guestBookProvider)
  const { guestName, purpose, studentName, entryTime, exitTime } = guest
  const checkout = async () => {
    const hasLeft = await confirm(container, {
      title: 'Tamu Keluar',
      text: `Tandai bahwa tamu "${guestName}" sudah meninggalkan area asrama?`,
      cancel: 'Batal',
      confirm: 'Ya, Keluar',
    })
    if (hasLeft) await guestBook.checkoutGuest(guest)
  }
  return (
    <ListCard
      accentColor={exitTime ? toneColours.good : toneColours.notice}
      isOutlined={!exitTime}
      lead={
        <IconTile>
          <PersonIcon />
        </IconTile>
      }
      title={guestName}
      trailing={
        exitTime ? <StatusTag label="SELESAI" tone="good" /> : <StatusTag label="DI DALAM" tone="notice" />
      }
    >
      {labelValueRow(<PurposeIcon />, 'Keperluan', purpose)}
      {studentName && labelValueRow(<StudentIcon />, 'Mengunjungi', studentName)}
      {labelValueRow(<EntryIcon />, 'Masuk', clock(entryTime))}
      {exitTime ? (
        labelValueRow(<ExitIcon />, 'Keluar', clock(exitTime))
      ) : (
        <Button variant="outlined" color="error" fullWidth startIcon={<ExitIcon />} onClick={checkout}>
          Checkout Keluar
        </Button>
      )}
    </ListCard>
  )
}
