import AddIcon from '@mui/icons-material/Add'
import RemoveIcon from '@mui/icons-material/Remove'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import IconButton from '@mui/material/IconButton'
import { useState } from 'react'
import type { Close } from '@/ui/overlays'
import { formatClockText, type TimeOfDay } from './form'
import styles from './time-picker.module.css'

const hours = Array.from({ length: 24 }, (_, hour) => hour)
const minutes = Array.from({ length: 12 }, (_, index) => index * 5)
const twoDigits = (value: number) => String(value).padStart(2, '0')

interface TimePickerProps {
  title: string
  initial: TimeOfDay
  close: Close<TimeOfDay>
}

/** The phone's own picker shows AM and PM in some languages. */
export function TimePicker({ title, initial, close }: TimePickerProps) {
  const [time, setTime] = useState(initial)
  const { hour, minute } = time
  const step = (by: number) => setTime({ hour, minute: (minute + by + 60) % 60 })
  return (
    <>
      <DialogTitle>{title}</DialogTitle>
      <DialogContent className={styles.picker}>
        <div className={styles.chosen}>
          <IconButton aria-label="Kurangi satu menit" onClick={() => step(-1)}>
            <RemoveIcon />
          </IconButton>
          <output>{formatClockText(time)}</output>
          <IconButton aria-label="Tambah satu menit" onClick={() => step(1)}>
            <AddIcon />
          </IconButton>
        </div>
        <Numbers title="Jam" values={hours} chosen={hour} choose={next => setTime({ hour: next, minute })} />
        <Numbers
          title="Menit"
          values={minutes}
          chosen={minute}
          choose={next => setTime({ hour, minute: next })}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>Batal</Button>
        <Button variant="contained" onClick={() => close(time)}>
          Pilih
        </Button>
      </DialogActions>
    </>
  )
}

interface NumbersProps {
  title: string
  values: readonly number[]
  chosen: number
  choose: (value: number) => void
}

function Numbers({ title, values, chosen, choose }: NumbersProps) {
  return (
    <fieldset className={styles.numbers}>
      <legend>{title}</legend>
      {values.map(value => (
        <button
          key={value}
          type="button"
          aria-label={`${title} ${twoDigits(value)}`}
          aria-pressed={value === chosen}
          onClick={() => choose(value)}
        >
          {twoDigits(value)}
        </button>
      ))}
    </fieldset>
  )
}
