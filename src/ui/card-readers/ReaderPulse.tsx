import NfcIcon from '@mui/icons-material/Nfc'
import UsbIcon from '@mui/icons-material/Usb'
import type { CardSource } from '@/core/cards'
import { tintOf } from '../pieces'
import styles from './card-readers.module.css'

interface ReaderPulseProps {
  source: CardSource
  /** The reader waits for a card. */
  active: boolean
  /** A card has been read: the pulse rests until it is dealt with. */
  processing: boolean
}

const looks = {
  nfc: { Icon: NfcIcon, tint: tintOf() },
  usb: { Icon: UsbIcon, tint: tintOf('#1565C0') },
}

export function ReaderPulse({ source, active, processing }: ReaderPulseProps) {
  const { Icon, tint } = looks[source]
  return (
    <span
      className={styles.pulse}
      style={tint}
      data-active={active}
      data-beat={active && !processing ? source : undefined}
      aria-hidden
    >
      <Icon />
    </span>
  )
}
