import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { useState } from 'react'
import type { Container } from '@/core/state'
import { formatWib, toWib } from '@/core/time'
import { type Close, overlaysProvider } from '@/ui/overlays'
import { ChoiceChip } from '@/ui/pieces'
import styles from './gate.module.css'
import type { StoredPermit } from './records'
import { extendedReturnTime } from './rules'

const choices = [
  [30, '+30 Mnt'],
  [60, '+1 Jam'],
  [120, '+2 Jam'],
] as const

/** How many minutes more the student gets; none when the dialog was left. */
export const askExtension = (container: Container, permit: StoredPermit) =>
  container
    .get(overlaysProvider.notifier)
    .dialog<number>(close => <ExtendIzinKeluarDialog permit={permit} close={close} />)

function ExtendIzinKeluarDialog({ permit, close }: { permit: StoredPermit; close: Close<number> }) {
  const [minutes, setMinutes] = useState<number>(30)
  const { studentName, estimatedReturnTime } = permit
  const until = extendedReturnTime(estimatedReturnTime, minutes)
  // A deadline of an earlier day stays on that day, however long the extension.
  const day = toWib(until).daysSince(toWib()) === 0 ? 'Hari ini' : formatWib(until, 'dd MMM')
  return (
    <>
      <DialogTitle>Perpanjang Izin</DialogTitle>
      <DialogContent className={styles.extension}>
        <p>
          Santri: <b>{studentName}</b>
        </p>
        <p>Estimasi saat ini: {formatWib(estimatedReturnTime, 'HH:mm')} WIB</p>
        <p>Pilih Tambahan Waktu:</p>
        <div className={styles.chips}>
          {choices.map(([each, label]) => (
            <ChoiceChip
              key={each}
              label={label}
              selected={each === minutes}
              onClick={() => setMinutes(each)}
            />
          ))}
        </div>
        <p className={styles.estimate} role="status">
          Estimasi Baru: {formatWib(until, 'HH:mm')} WIB ({day})
        </p>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>Batal</Button>
        <Button variant="contained" onClick={() => close(minutes)}>
          Simpan Perpanjangan
        </Button>
      </DialogActions>
    </>
  )
}
