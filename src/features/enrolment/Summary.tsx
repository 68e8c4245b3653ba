import FaceIcon from '@mui/icons-material/FaceRetouchingNaturalOutlined'
import LinearProgress from '@mui/material/LinearProgress'
import { IconTile } from '@/ui/pieces'
import { useWatch } from '@/ui/state'
import { faceAdministrationProvider } from './administration'
import styles from './enrolment.module.css'
import { slotCountsProvider } from './list'

export function Summary() {
  const { counts, total } = useWatch(slotCountsProvider)
  const { pull } = useWatch(faceAdministrationProvider)
  const ready = counts[3]
  const share = total > 0 ? (ready / total) * 100 : 0
  return (
    <section className={styles.summary} aria-label="Ringkasan pendaftaran wajah" data-messages-above>
      <IconTile>
        <FaceIcon />
      </IconTile>
      <strong>{`${ready} dari ${total} Santri Terdaftar`}</strong>
      <b>{share.toFixed(0)}%</b>
      <LinearProgress className={styles.bar} variant="determinate" value={share} aria-label="Santri siap" />
      {pull && (
        <LinearProgress
          className={styles.pullBar}
          color="secondary"
          variant={pull.total < 1 ? 'indeterminate' : 'determinate'}
          value={Math.min((pull.done / Math.max(pull.total, 1)) * 100, 100)}
          aria-label="Data wajah dari server"
        />
      )}
    </section>
  )
}
