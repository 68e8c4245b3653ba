import MoreIcon from '@mui/icons-material/MoreVert'
import IconButton from '@mui/material/IconButton'
import type { SantriModel } from '@/core/database'
import { formatWib } from '@/core/time'
import { CachedAvatar } from '@/ui/photos'
import { InfoChip, tintOf } from '@/ui/pieces'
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
  const place = [kelas && `Kelas ${kelas}`, kamar].filter(Boolean)
  return (
    <li className={styles.tile} data-has-face={faceSlotCount(student) > 0} style={tintOf(colour)}>
      <button
        type="button"
        className={styles.open}
        onClick={() => void openFaceSlotSheet(container, student)}
      >
        <span className={styles.avatar} aria-hidden>
          <CachedAvatar source={fotoUrl} placeholder={avatar} />
        </span>
        <span className={styles.words}>
          <span>
            <b>{nama}</b>
            <InfoChip icon={icon} label={text} color={colour} />
          </span>
          <span className={styles.facts}>
            <span>{[`NIS: ${noInduk}`, ...place].join(' • ')}</span>
            {faceEnrolledAt && <time>{formatWib(faceEnrolledAt, 'dd/MM/yy')}</time>}
          </span>
        </span>
      </button>
      <IconButton
        aria-label={`Tindakan untuk ${nama}`}
        onClick={() => void openActionSheet(container, student)}
      >
        <MoreIcon />
      </IconButton>
    </li>
  )
}
