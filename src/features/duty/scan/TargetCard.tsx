import ClockIcon from '@mui/icons-material/ScheduleOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import { overlaysProvider } from '@/ui/overlays'
import { useNotifier } from '@/ui/state'
import type { PatrolTarget } from '../patrol/patrol-scan'
import { PostInstructions } from './dialogs'
import styles from './scan.module.css'

/** The post that the guard has chosen; a tap shows all that there is to do. */
export function TargetCard({ target }: { target: PatrolTarget }) {
  const overlays = useNotifier(overlaysProvider)
  const { postName, timeRange, keterangan } = target
  const showPostInstructions = () =>
    void overlays.dialog(close => <PostInstructions target={target} close={close} />)
  return (
    <button type="button" className={styles.target} onClick={showPostInstructions}>
      <strong>
        <ShieldIcon />
        <span>Target: {postName}</span>
      </strong>
      {timeRange && (
        <span>
          <ClockIcon />
          Jam Patroli: {timeRange} WIB
        </span>
      )}
      {keterangan && (
        <>
          <span className={styles.task}>Tugas: {keterangan}</span>
          <em>Ketuk untuk detail instruksi lengkap</em>
        </>
      )}
    </button>
  )
}
