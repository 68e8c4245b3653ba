import AssignmentIcon from '@mui/icons-material/AssignmentOutlined'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import type { Container } from '@/core/state'
import { overlaysProvider } from '@/ui/overlays'
import { IconTile } from '@/ui/pieces'
import styles from './sheets.module.css'

/** What a guard has to do at one checkpoint. */
export function showPostInstructionsDialog(
  container: Container,
  postName: string,
  instructions: string,
  timeRange: string,
): void {
  void container.get(overlaysProvider.notifier).dialog(
    close => (
      <>
        <div className={styles.instructions}>
          <h2>
            <IconTile>
              <AssignmentIcon />
            </IconTile>
            <b>{postName}</b>
          </h2>
          {timeRange && <p className={styles.schedule}>Jadwal: {timeRange} WIB</p>}
          <h3>Instruksi / Tugas Pos:</h3>
          <p className={styles.task}>{instructions}</p>
        </div>
        <DialogActions>
          <Button onClick={() => close()}>Tutup</Button>
        </DialogActions>
      </>
    ),
    { label: postName },
  )
}
