import CheckIcon from '@mui/icons-material/CheckCircle'
import NfcIcon from '@mui/icons-material/Nfc'
import UsbIcon from '@mui/icons-material/Usb'
import { usePart } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './desk.module.css'

const modes = [
  { mode: 'nfc', label: 'NFC', detail: 'Internal', Icon: NfcIcon },
  { mode: 'usb', label: 'USB', detail: 'OTG Reader', Icon: UsbIcon },
] as const

export function ModeSelector({ desk }: { desk: AttendanceDesk }) {
  const inputMode = usePart(desk.shownAtom, state => state.inputMode)
  return (
    <fieldset className={styles.modes} aria-label="Cara memindai">
      {modes.map(({ mode, label, detail, Icon }) => (
        <button
          key={mode}
          type="button"
          className={styles.mode}
          aria-pressed={mode === inputMode}
          onClick={() => desk.switchInputMode(mode)}
        >
          <Icon aria-hidden />
          <span>
            <strong>{label}</strong> <small>{detail}</small>
          </span>
          {mode === inputMode && <CheckIcon className={styles.chosen} aria-hidden />}
        </button>
      ))}
    </fieldset>
  )
}
