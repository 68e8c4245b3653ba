import BackIcon from '@mui/icons-material/ArrowBack'
import CloseIcon from '@mui/icons-material/Close'
import ErrorIcon from '@mui/icons-material/ErrorOutlined'
import IconButton from '@mui/material/IconButton'
import type { ReactNode } from 'react'
import { pageStackProvider, useIsOnTop } from '../../pages'
import { useNotifier } from '../../state'
import { FaceScanner, SwitchCameraButton } from './FaceScanner'
import type { FaceScan } from './face-scan'
import { RoundButton } from './RoundButton'
import styles from './scanner.module.css'

interface FaceScanPageProps {
  scan: FaceScan
  title: string
  /** Whom one looks for. */
  subtitle?: string | false
  /** What went wrong with the last face; it stays until it is closed. */
  problem: string | null
  onProblemClosed: () => void
  /** Lies over everything, as while something is loaded. */
  children?: ReactNode
}

/** A page that is nothing but a scanner. */
export function FaceScanPage(props: FaceScanPageProps) {
  const { scan, title, subtitle, problem, onProblemClosed, children } = props
  const stack = useNotifier(pageStackProvider)
  const isOnTop = useIsOnTop()
  return (
    <main className={styles.page}>
      <FaceScanner scan={scan} fullScreen label="Scan Wajah Santri" />
      <header className={styles.header}>
        <RoundButton label="Kembali" onClick={() => stack.back()}>
          <BackIcon />
        </RoundButton>
        <div className={styles.title}>
          <h1>{title}</h1>
          {subtitle && <p>{subtitle}</p>}
        </div>
        <span className={styles.end}>{isOnTop && <SwitchCameraButton label="Ganti Kamera" />}</span>
      </header>
      {problem && (
        <div className={styles.problem} role="alert">
          <ErrorIcon />
          <p>{problem}</p>
          <IconButton color="inherit" aria-label="Tutup pesan" onClick={onProblemClosed}>
            <CloseIcon />
          </IconButton>
        </div>
      )}
      {children}
    </main>
  )
}
