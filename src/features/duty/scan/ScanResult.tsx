import CheckIcon from '@mui/icons-material/CheckCircle'
import ErrorIcon from '@mui/icons-material/Error'
import WarningIcon from '@mui/icons-material/Warning'
import Button from '@mui/material/Button'
import { useIsSettled } from '@/ui/overlays'
import type { ScanOutcome } from '../outcome'
import styles from './result.module.css'

interface ScanResultProps {
  outcomes: readonly ScanOutcome[]
  onAgain: () => void
  onHome: () => void
}

/** Takes the focus without scrolling, so that a long message shows its beginning. */
const takeFocus = (panel: HTMLElement | null) => panel?.focus({ preventScroll: true })

/** Lies over the camera until the guard has read it. */
export function ScanResult({ outcomes, onAgain, onHome }: ScanResultProps) {
  const isSettled = useIsSettled()
  return (
    <div
      ref={takeFocus}
      tabIndex={-1}
      className={styles.cover}
      role="alertdialog"
      aria-label="Hasil scan"
      aria-modal
    >
      <div className={styles.card}>
        {outcomes.map(outcome => (
          <Outcome key={outcome.message} outcome={outcome} />
        ))}
        <footer inert={!isSettled}>
          <Button variant="outlined" color="inherit" onClick={onHome}>
            Dashboard
          </Button>
          <Button variant="contained" onClick={onAgain}>
            Pindai Lagi
          </Button>
        </footer>
      </div>
    </div>
  )
}

const looks = {
  refused: { word: 'GAGAL', icon: <ErrorIcon /> },
  warned: { word: 'TERLAMBAT', icon: <WarningIcon /> },
  counted: { word: 'SUKSES', icon: <CheckIcon /> },
}

function Outcome({ outcome }: { outcome: ScanOutcome }) {
  const { verdict, message, postName, patrolTime, sop, distanceMeters } = outcome
  const { word, icon } = looks[verdict]
  const details = [
    ['Nama Pos', postName],
    ['Jam Patroli', patrolTime && `${patrolTime} WIB`],
    ['Tugas / SOP', sop],
    ['Jarak Deteksi', distanceMeters == null ? null : `${distanceMeters} meter`],
  ].filter(([, value]) => value)
  return (
    <section className={styles.outcome} data-verdict={verdict}>
      {icon}
      <h2>{word}</h2>
      <p>{message}</p>
      {verdict !== 'refused' && postName && (
        <dl>
          {details.map(([label, value]) => (
            <div key={label}>
              <dt>{label}</dt>
              <dd>{value}</dd>
            </div>
          ))}
        </dl>
      )}
    </section>
  )
}
