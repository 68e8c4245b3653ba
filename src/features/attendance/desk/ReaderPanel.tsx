import HelpIcon from '@mui/icons-material/HelpOutlineOutlined'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { NfcReaderPulse, UsbReaderPulse } from '@/ui/pieces'
import { useContainer, usePart } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './desk.module.css'
import { isProcessingCard } from './desk-state'
import { showUsbGuide } from './dialogs'

const texts = {
  nfc: {
    waiting: 'Tempelkan kartu RFID santri',
    off: 'NFC tidak aktif — Ketuk untuk coba lagi',
  },
  usb: {
    waiting: 'Scan kartu via USB RFID reader',
    off: 'USB reader tidak aktif — Ketuk untuk aktifkan',
  },
}

export function ReaderPanel({ desk }: { desk: AttendanceDesk }) {
  const container = useContainer()
  const inputMode = usePart(desk.shownAtom, state => state.inputMode)
  const isActive = usePart(desk.shownAtom, state => state.activeReader !== null)
  const isProcessing = usePart(desk.shownAtom, isProcessingCard)
  const kegiatan = usePart(desk.shownAtom, state => state.selectedKegiatan)

  const Pulse = inputMode === 'nfc' ? NfcReaderPulse : UsbReaderPulse
  const { waiting, off } = texts[inputMode]
  const content = (
    <>
      <Pulse active={isActive} processing={isProcessing} />
      <strong>{isProcessing ? 'Memproses kartu...' : isActive ? waiting : off}</strong>
      <span>
        {kegiatan ? `${kegiatan.namaKegiatan} · ${kegiatan.jamMulai} WIB` : 'Pilih kegiatan di atas'}
      </span>
      {inputMode === 'usb' && isActive && (
        <span className={styles.ready}>⚡ Reader terhubung — siap scan</span>
      )}
    </>
  )
  return (
    <section
      className={styles.reader}
      data-active={isActive}
      data-mode={inputMode}
      aria-label="Pembaca kartu"
    >
      {isActive || !kegiatan ? (
        <div className={styles.readerState}>{content}</div>
      ) : (
        <button type="button" className={styles.readerState} onClick={() => desk.restartReaderForMode()}>
          {content}
        </button>
      )}
      {inputMode === 'usb' && (
        <Tooltip title="Panduan USB OTG">
          <IconButton
            aria-label="Panduan USB OTG"
            className={styles.help}
            onClick={() => showUsbGuide(container)}
          >
            <HelpIcon />
          </IconButton>
        </Tooltip>
      )}
    </section>
  )
}
