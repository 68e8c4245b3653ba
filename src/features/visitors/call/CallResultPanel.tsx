import SpeakingIcon from '@mui/icons-material/GraphicEq'
import MicIcon from '@mui/icons-material/Mic'
import AgainIcon from '@mui/icons-material/VolumeUpOutlined'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { usePart, useWatch } from '@/ui/state'
import type { Announcer } from '../announcer'
import type { Call, Visit } from '../desk-state'
import type { KunjunganWaliNotifier } from '../visit-desk'
import { announcementPreview } from './announcement'
import styles from './call.module.css'

interface CallResultPanelProps {
  desk: KunjunganWaliNotifier
  visit: Visit
  call: Extract<Call, { kind: 'called' }>
}

/** The visit is recorded, and the student has been called. */
export function CallResultPanel({ desk, visit, call }: CallResultPanelProps) {
  const { selectedSantri, isCalling } = visit
  const { visitId, audioError } = call
  const isEnding = usePart(desk.stateAtom, ({ busyLogs }) => visitId !== null && busyLogs.includes(visitId))
  return (
    <>
      {selectedSantri && (
        <section className={styles.message}>
          <h3>Pesan Panggilan Otomatis</h3>
          <p>{announcementPreview(selectedSantri)}</p>
        </section>
      )}
      {audioError && !isCalling && (
        <p className={styles.warning} role="alert">
          Log kunjungan sudah tersimpan, tetapi audio suara gagal diputar: {audioError}
        </p>
      )}
      <div className={styles.actions}>
        <Button
          variant="outlined"
          size="large"
          disabled={isCalling}
          startIcon={isCalling ? <CircularProgress size={18} color="inherit" /> : <AgainIcon />}
          onClick={() => void desk.callSelectedSantri()}
        >
          Panggil Ulang
        </Button>
        <Button
          variant="contained"
          color="error"
          size="large"
          disabled={isEnding}
          startIcon={isEnding && <CircularProgress size={18} color="inherit" />}
          onClick={() => void desk.finishVisit()}
        >
          Selesai
        </Button>
      </div>
      <Button size="large" onClick={() => desk.resetDesk()}>
        Scan Tamu Berikutnya
      </Button>
    </>
  )
}

export function CallState({ announcer }: { announcer: Announcer }) {
  const isPlaying = useWatch(announcer.stateAtom)
  return (
    <section className={styles.reader}>
      <span className={styles.called} data-playing={isPlaying} aria-hidden>
        {isPlaying ? <SpeakingIcon /> : <MicIcon />}
      </span>
      <h2>{isPlaying ? 'Panggilan Suara Sedang Diputar...' : 'Kunjungan & Panggilan Tercatat'}</h2>
    </section>
  )
}
