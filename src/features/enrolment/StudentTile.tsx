import MoreIcon from '@mui/icons-material/MoreVert'
import IconButton from '@mui/material/IconButton'
import type { SantriModel } from '@/core/database'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { factsLine } from '@/ui/monitoring'
import { CachedAvatar } from '@/ui/photos'
import { InfoChip } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import styles from './enrolment.module.css'
import { badges } from './looks'
import { openActionSheet } from './StudentActions'
import { openFaceSlotSheet } from './slots/open-slot-sheet'
import { faceSlotCount } from './students'

export function StudentTile({ student }: { student: SantriModel }) {
  const container = useContainer()
  const { nama, noInduk, kelas, kamar, fotoUrl, faceEnrolledAt } = student
  const { text, icon, colour, avatar } = badges[faceSlotCount(student)]
  return (
    <ListCard
      lead={
        <span className={styles.avatar} aria-hidden>
          <CachedAvatar source={fotoUrl} placeholder={avatar} />
        </span>
      }
      title={
        <>
          {nama} <InfoChip icon={icon} label={text} color={colour} />
        </>
      }
      text={factsLine(
        `NIS: ${noInduk}`,
        kelas && `Kelas ${kelas}`,
        kamar,
        faceEnrolledAt !== null && formatWib(faceEnrolledAt, 'dd/MM/yy'),
      )}
      actions={
        <IconButton
          aria-label={`Tindakan untuk ${nama}`}
          onClick={() => void openActionSheet(container, student)}
        >
          <MoreIcon />
        </IconButton>
      }
      accentColor={colour}
      isOutlined={faceSlotCount(student) > 0}
      onOpen={() => void openFaceSlotSheet(container, student)}
    />
  )
}
