import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { useState } from 'react'
import { type Close, useIsSettled } from '@/ui/overlays'
import { Keypad } from '../Keypad'
import styles from './payment.module.css'
import { PIN_LENGTH, pressPinKey } from './pin'

interface PinSantriDialogProps {
  cardUid: string
  /** Gets the PIN as soon as it is complete. */
  close: Close<string>
}

export function PinSantriDialog({ cardUid, close }: PinSantriDialogProps) {
  const [pin, setPin] = useState('')
  const isSettled = useIsSettled()
  const press = (key: string) => {
    const next = pressPinKey(pin, key)
    setPin(next)
    if (next.length === PIN_LENGTH) close(next)
  }
  return (
    <>
      <DialogTitle>Masukkan PIN Santri</DialogTitle>
      <DialogContent className={styles.pin} inert={!isSettled}>
        <p>UID Kartu: {cardUid}</p>
        <div className={styles.dots} role="img" aria-label={`${pin.length} dari ${PIN_LENGTH} angka`}>
          {Array.from({ length: PIN_LENGTH }, (_, index) => (
            <span key={index} data-filled={index < pin.length} />
          ))}
        </div>
        <Keypad leftKey="C" onKey={press} />
      </DialogContent>
      <DialogActions inert={!isSettled}>
        <Button onClick={() => close()}>Batal</Button>
      </DialogActions>
    </>
  )
}
