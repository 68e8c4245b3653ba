import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { useState } from 'react'
import { codeCameraProvider } from '@/core/camera'
import { dashboardProvider } from '@/core/dashboard'
import { CodeCameraBar, QrCamera, ScanHint, ScanPage, ScanWindow } from '@/ui/camera'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import type { PatrolTarget } from '../patrol/patrol-scan'
import { dutyScan } from './duty-scan'
import { GpsChip } from './GpsChip'
import { ScanResult } from './ScanResult'
import styles from './scan.module.css'
import { scanAccessProvider } from './scan-access'
import { TargetCard } from './TargetCard'

/** Reads the codes of a guard's duty: start and end of a shift or an event, and the posts of a patrol. */
export function GuardDutyScreen({ target }: { target: PatrolTarget }) {
  const [scanProvider] = useState(() => dutyScan(target))
  const state = useWatch(scanProvider)
  const scan = useNotifier(scanProvider)
  const { cameraReady } = useWatch(scanAccessProvider)
  // Without a working camera, the explanation of what to do needs the whole page.
  const canSee = usePart(codeCameraProvider, ({ stage }) => stage !== 'failed') && cameraReady
  const dashboard = useNotifier(dashboardProvider)
  const pages = useNotifier(pageStackProvider)
  const isScanning = state.stage === 'scanning'
  const isAnswered = state.stage === 'answered'

  const leave = (go: () => void) => {
    void dashboard.loadDashboard({ silent: true })
    go()
  }
  return (
    <div className={styles.screen}>
      <div className={styles.scanner} inert={isAnswered}>
        <ScanPage
          picture={
            cameraReady ? (
              <QrCamera isReading={isScanning} onCode={text => void scan.handleDutyQrScan(text)} />
            ) : (
              <WaitingForPermission />
            )
          }
        >
          <CodeCameraBar title="Pindai QR Pos" onBack={() => leave(() => pages.back())} />
          {canSee && (
            <>
              <div className={styles.notes}>
                {target.postName && <TargetCard target={target} />}
                <GpsChip />
              </div>
              <ScanWindow isScanning={isScanning} side="min(220px, 62vw)">
                {state.stage === 'processing' && (
                  <div className={styles.processing} role="status">
                    <CircularProgress color="inherit" aria-hidden />
                    Memproses...
                  </div>
                )}
              </ScanWindow>
              <ScanHint>Arahkan kamera ke QR Code pos patroli atau presensi</ScanHint>
            </>
          )}
        </ScanPage>
      </div>
      {isAnswered && (
        <ScanResult
          outcomes={state.outcomes}
          onAgain={() => scan.resetScan()}
          onHome={() => leave(() => void pages.go('/'))}
        />
      )}
    </div>
  )
}

function WaitingForPermission() {
  const { isWaiting } = useWatch(scanAccessProvider)
  const access = useNotifier(scanAccessProvider)
  return (
    <div className={styles.waiting} role="status">
      <CircularProgress color="inherit" aria-hidden />
      Menunggu izin kamera & GPS...
      {isWaiting && (
        <Button variant="contained" onClick={() => void access.ensureScanPermissions()}>
          Coba Lagi
        </Button>
      )}
    </div>
  )
}
