import Button from '@mui/material/Button'
import type { SpecialTaskModel } from '@/core/database'
import styles from './sheets.module.css'

interface EventOfferSheetProps {
  task: SpecialTaskModel
  close: (isStaying: boolean) => void
}

/** Asks a guard whose shift has ended to stay for an event. */
export function EventOfferSheet({ task, close }: EventOfferSheetProps) {
  return (
    <div className={styles.sheet}>
      <h2>✅ Shift selesai</h2>
      <p className={styles.offer}>
        Ada acara: {task.eventName}
        <br />
        sampai {task.endTime} · honor Rp{task.honor}
      </p>
      <Button fullWidth variant="contained" size="large" onClick={() => close(true)}>
        Ikut jaga
      </Button>
      <Button fullWidth size="large" onClick={() => close(false)}>
        Tidak, saya pulang
      </Button>
    </div>
  )
}
