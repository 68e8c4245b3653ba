import CancelIcon from '@mui/icons-material/CancelOutlined'
import CheckCircleIcon from '@mui/icons-material/CheckCircleOutlined'
import ChevronRightIcon from '@mui/icons-material/ChevronRight'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import ScheduleIcon from '@mui/icons-material/ScheduleOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import IconButton from '@mui/material/IconButton'
import { type MouseEvent, useId } from 'react'
import { formatWib } from '@/core/time'
import { useMayOpen } from '@/ui/open-page'
import { IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { showPostInstructionsDialog } from './PostInstructionsDialog'
import { openPatrolScan, type PatrolTarget } from './patrol-scan'
import styles from './posts.module.css'

const looks = {
  done: { label: 'SELESAI', icon: <CheckCircleIcon /> },
  late: { label: 'TERLAMBAT', icon: <CheckCircleIcon /> },
  missed: { label: 'TERLEWAT', icon: <CancelIcon /> },
  open: { label: 'BELUM SCAN', icon: <ShieldIcon /> },
}

interface PostCardProps {
  target: PatrolTarget
  result: keyof typeof looks
  /** Tells apart several rounds to one checkpoint. */
  round?: string
  scanTime?: Date
  onBeforeNavigate?: () => void
}

/** One checkpoint and what became of it. A tap scans it; a long press shows what there is to do. */
export function PostCard({ target, result, round, scanTime, onBeforeNavigate }: PostCardProps) {
  const container = useContainer()
  const status = useId()
  const times = useId()
  const mayScan = useMayOpen()('/scan')
  const { postName, keterangan, timeRange } = target
  const { label, icon } = looks[result]
  const showInstructions = () => showPostInstructionsDialog(container, postName, keterangan, timeRange)
  const holdForInstructions = (event: MouseEvent) => {
    event.preventDefault()
    showInstructions()
  }
  return (
    <li
      className={styles.card}
      data-result={result}
      onContextMenu={keterangan ? holdForInstructions : undefined}
    >
      <IconTile size={40}>{icon}</IconTile>
      <div className={styles.text}>
        <div className={styles.first}>
          <button
            type="button"
            className={styles.name}
            aria-describedby={`${status} ${times}`}
            disabled={!mayScan}
            onClick={() => void openPatrolScan(container, target, onBeforeNavigate)}
          >
            {postName}&nbsp;{round && <span className={styles.round}>{round}</span>}
          </button>
          {keterangan && (
            <IconButton
              className={styles.info}
              aria-label={`Instruksi ${postName}`}
              onClick={showInstructions}
            >
              <InfoIcon />
            </IconButton>
          )}
          <span id={status} className={styles.chip}>
            {label}
          </span>
        </div>
        <div id={times} className={styles.times}>
          <span className={styles.due}>
            <ScheduleIcon />
            {timeRange ? `${timeRange} WIB` : 'Jadwal Reguler'}
          </span>
          {scanTime && <span className={styles.scanned}>Selesai {formatWib(scanTime, 'HH:mm WIB')}</span>}
        </div>
      </div>
      {mayScan && <ChevronRightIcon className={styles.chevron} />}
    </li>
  )
}
