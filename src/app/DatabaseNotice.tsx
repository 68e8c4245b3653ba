import Button from '@mui/material/Button'
import { databaseStageProvider } from '@/core/database'
import { useWatch } from '@/ui/state'
import styles from './app.module.css'

/** Another tab has a newer version of the application, and this page can store nothing any more. */
export function DatabaseNotice() {
  if (useWatch(databaseStageProvider) !== 'outdated') return null
  return (
    <div className={styles.notice} role="alert">
      <p>Aplikasi sudah diperbarui di tab lain. Muat ulang agar data Anda dapat disimpan.</p>
      <Button variant="contained" size="small" onClick={() => location.reload()}>
        Muat Ulang
      </Button>
    </div>
  )
}
