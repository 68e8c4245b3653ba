/*
 * Shows an offered update with its version, size and notes, and passes the person's answer to the
 * caller through two functions. It never closes itself; the one thing it remembers is whether an
 * update is running. A mandatory update changes the wording and colours and takes away the "Tutup"
 * button.
 */
import Download from '@mui/icons-material/Download'
import RocketLaunch from '@mui/icons-material/RocketLaunch'
import WarningAmber from '@mui/icons-material/WarningAmber'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { type ReactNode, useState } from 'react'
import { entriesGetLost } from '@/ui/entries'
import styles from './updates.module.css'
import type { AppVersionInfo } from './version-info'

interface UpdateDialogProps {
  info: AppVersionInfo
  mandatory: boolean
  /** The update closes an open page or dialog, with everything that was typed into it. */
  losesEntries: boolean
  /**
   * The button stays disabled until this promise settles, so it should last as long as the work
   * that must not be started twice.
   */
  update: () => Promise<void>
  putOff: () => void
}

export function UpdateDialog(props: UpdateDialogProps) {
  const { info, mandatory, losesEntries, update, putOff } = props
  const [isBusy, setBusy] = useState(false)
  // Notes made of spaces alone become empty, which leaves out their whole section with its
  // heading.
  const notes = info.releaseNotes.trim()
  const start = () => {
    setBusy(true)
    // Success and failure both free the button, so that a failed attempt can be repeated while the
    // dialog is still open.
    update().finally(() => setBusy(false))
  }
  // A size of null gets no chip, while 12.5 reads "± 12.5 MB".
  return (
    <div className={styles.dialog}>
      <div className={mandatory ? styles.warning : styles.badge}>
        {mandatory ? <WarningAmber fontSize="inherit" /> : <RocketLaunch fontSize="inherit" />}
      </div>
      <h2>Terdapat update terbaru aplikasi{mandatory && ' (Wajib)'}</h2>
      <p>
        {mandatory
          ? 'Versi ini memuat perbaikan keamanan & fitur penting yang diwajibkan untuk melanjutkan akses.'
          : 'Tingkatkan aplikasi Anda ke versi terbaru untuk mendapatkan performa dan fitur terkini.'}
      </p>
      <div className={styles.chips}>
        <Chip>{`v${info.versionName} (Build ${info.buildNumber})`}</Chip>
        {info.sizeMb !== null && <Chip>{`± ${info.sizeMb.toFixed(1)} MB`}</Chip>}
        {mandatory && <Chip urgent>Wajib Diperbarui</Chip>}
      </div>
      {notes && (
        <section className={styles.notes}>
          <h3>Catatan Pembaruan:</h3>
          {notes}
        </section>
      )}
      {losesEntries && <p className={styles.loss}>{entriesGetLost}</p>}
      <Button
        variant="contained"
        color={mandatory ? 'error' : 'primary'}
        fullWidth
        disabled={isBusy}
        startIcon={isBusy ? <CircularProgress size={18} color="inherit" /> : <Download />}
        onClick={start}
      >
        Update
      </Button>
      {!mandatory && (
        <Button fullWidth onClick={putOff}>
          Tutup
        </Button>
      )}
    </div>
  )
}

/**
 * Being urgent changes the style and nothing else.
 */
function Chip({ urgent = false, children }: { urgent?: boolean; children: ReactNode }) {
  return <span className={urgent ? styles.urgentChip : styles.chip}>{children}</span>
}
