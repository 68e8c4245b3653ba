import InfoIcon from '@mui/icons-material/InfoOutlined'
import NfcIcon from '@mui/icons-material/Nfc'
import SearchIcon from '@mui/icons-material/Search'
import CancelIcon from '@mui/icons-material/StopCircleOutlined'
import UsbIcon from '@mui/icons-material/Usb'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { useRef } from 'react'
import type { CardSource } from '@/core/cards'
import { ReaderModes, ReaderPulse } from '@/ui/card-readers'
import { InfoNote } from '@/ui/pieces'
import { usePart, useWatch } from '@/ui/state'
import { CardField } from '../CardField'
import type { KunjunganWaliNotifier } from '../visit-desk'
import styles from './call.module.css'

const modes = [
  { mode: 'nfc', label: 'NFC HP', icon: <NfcIcon /> },
  { mode: 'usb', label: 'USB OTG / Manual', icon: <UsbIcon /> },
] as const

/** The desk waits for a family's card. */
export function CardInputPanel({ desk }: { desk: KunjunganWaliNotifier }) {
  const mode = usePart(desk.stateAtom, ({ inputMode }) => inputMode)
  const isScanning = usePart(desk.stateAtom, ({ scanning }) => scanning !== null)
  const isListening = usePart(desk.nfc.stateAtom, ({ nfcTarget }) => nfcTarget === 'visit')
  const field = useRef<HTMLInputElement>(null)
  const choose = (next: CardSource) => {
    desk.switchInputMode(next)
    if (next === 'usb') setTimeout(() => field.current?.focus(), 100)
  }
  const title = mode === 'usb' ? 'USB OTG / Input Manual UID' : 'Scan RFID KTP Wali'
  return (
    <>
      <section className={styles.reader}>
        <ReaderPulse source={mode} active={mode === 'usb' || isListening} processing={isScanning} />
        <h2>{isListening ? 'Tempelkan KTP ke belakang HP...' : title}</h2>
        <p>Wali menyerahkan KTP → petugas scan RFID → data valid klik Panggil Santri</p>
      </section>
      <ReaderModes modes={modes} chosen={mode} onChoose={choose} />
      {mode === 'usb' ? <UsbInput desk={desk} field={field} /> : <NfcInput desk={desk} />}
      <InfoNote icon={<InfoIcon />}>
        UID NFC otomatis dikonversi ke format RFID reader database. Jika KTP belum terekam, buka tab "Rekam
        RFID".
      </InfoNote>
    </>
  )
}

interface UsbInputProps {
  desk: KunjunganWaliNotifier
  field: React.RefObject<HTMLInputElement | null>
}

function UsbInput({ desk, field }: UsbInputProps) {
  const { cardText, scanning } = useWatch(desk.stateAtom)
  return (
    <>
      <CardField
        ref={field}
        text={cardText}
        onText={text => desk.typeCard(text)}
        hint="Tap USB Reader atau ketik UID RFID..."
        onSubmit={() => desk.readWaliCardUsb()}
      />
      <Button
        variant="contained"
        size="large"
        disabled={scanning !== null}
        startIcon={scanning === null ? <SearchIcon /> : <CircularProgress size={18} color="inherit" />}
        onClick={() => desk.readWaliCardUsb()}
      >
        {scanning === null ? 'Cek Data Wali' : 'Mencari...'}
      </Button>
    </>
  )
}

function NfcInput({ desk }: { desk: KunjunganWaliNotifier }) {
  const { nfcAvailable, nfcTarget } = useWatch(desk.nfc.stateAtom)
  const isScanning = usePart(desk.stateAtom, ({ scanning }) => scanning !== null)
  if (nfcAvailable === null) return null
  if (!nfcAvailable) {
    return (
      <p className={styles.warning}>
        NFC tidak aktif/tersedia di perangkat ini. Gunakan mode "USB OTG / Manual" di atas.
      </p>
    )
  }
  if (nfcTarget === 'visit') {
    return (
      <Button
        variant="outlined"
        color="error"
        size="large"
        startIcon={<CancelIcon />}
        onClick={() => desk.nfc.stopWaliNfcScan()}
      >
        Batalkan Scan
      </Button>
    )
  }
  return (
    <Button
      variant="contained"
      size="large"
      disabled={isScanning}
      startIcon={isScanning ? <CircularProgress size={18} color="inherit" /> : <NfcIcon />}
      onClick={() => desk.readWaliCardNfc()}
    >
      {isScanning ? 'Memproses...' : 'Mulai Scan NFC KTP'}
    </Button>
  )
}
