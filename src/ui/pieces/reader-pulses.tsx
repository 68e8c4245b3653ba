import NfcIcon from '@mui/icons-material/Nfc'
import UsbIcon from '@mui/icons-material/Usb'
import styles from './pieces.module.css'
import { tintOf } from './tint'

interface ReaderPulseProps {
  /** The reader waits for a card. */
  active: boolean
  /** A card has been read: the pulse rests until it is dealt with. */
  processing: boolean
}

const classes = (beat: string | undefined, { active, processing }: ReaderPulseProps) =>
  [styles.reader, active && styles.activeReader, active && !processing && beat].filter(Boolean).join(' ')

export function NfcReaderPulse(props: ReaderPulseProps) {
  return (
    <span className={classes(styles.growing, props)} style={tintOf()} aria-hidden>
      <NfcIcon />
    </span>
  )
}

export function UsbReaderPulse(props: ReaderPulseProps) {
  return (
    <span className={classes(styles.fading, props)} style={tintOf('#1565C0')} aria-hidden>
      <UsbIcon />
    </span>
  )
}
