import BackIcon from '@mui/icons-material/ArrowBack'
import FlashOffIcon from '@mui/icons-material/FlashOff'
import FlashOnIcon from '@mui/icons-material/FlashOn'
import HistoryIcon from '@mui/icons-material/History'
import PauseIcon from '@mui/icons-material/Pause'
import CameraIcon from '@mui/icons-material/PhotoCamera'
import PlayIcon from '@mui/icons-material/PlayArrow'
import useMediaQuery from '@mui/material/useMediaQuery'
import { faceCameraProvider } from '@/core/camera'
import { faceEngineProvider } from '@/core/faces'
import { FaceScanner, RoundButton, ScanWords, SwitchCameraButton } from '@/ui/faces/scanner'
import { pageStackProvider, useIsOnTop } from '@/ui/pages'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import { PrayerSessionPanel } from '../prayer'
import type { AttendanceDesk } from './attendance-desk'
import { useHistoryPage } from './DeskBar'
import { isProcessingCard } from './desk-state'
import { FaceResultCard } from './FaceResultCard'
import styles from './face-desk.module.css'
import { ScanResultDialog } from './ScanResultDialog'

/** Displays with room for the prayer panel above the camera's oval, or to its right. */
const ROOM_BESIDE_OVAL =
  '(min-width: 600px) and (min-height: 960px), (min-width: 960px) and (min-height: 480px)'

/** The desk as a camera: students look into it one after the other. */
export function FaceDesk({ desk }: { desk: AttendanceDesk }) {
  const isShalat = usePart(desk.shownAtom, state => state.selectedKegiatan?.isShalat)
  // Watching the camera keeps it on, so only the page on top does.
  const isOnTop = useIsOnTop()
  const isRoomy = useMediaQuery(ROOM_BESIDE_OVAL)
  return (
    <main className={styles.desk} aria-label="Absensi Wajah" data-covers-navigation>
      <FaceScanner scan={desk.faces.scan} fullScreen showWords={false} />
      <header className={styles.top}>
        <TopBar isOnTop={isOnTop} />
        {isShalat && <PrayerSessionPanel prayer={desk.prayer} compact={isRoomy ? false : 'explained'} />}
      </header>
      <footer className={styles.bottom}>
        <div className={styles.told}>
          {isOnTop && <ScanWords scan={desk.faces.scan} />}
          <FaceResultCard desk={desk} />
        </div>
        {isOnTop && <ScanControls desk={desk} />}
      </footer>
      <ScanResultDialog desk={desk} />
    </main>
  )
}

function TopBar({ isOnTop }: { isOnTop: boolean }) {
  const stack = useNotifier(pageStackProvider)
  const openHistory = useHistoryPage()
  return (
    <div className={styles.bar}>
      <RoundButton label="Kembali" onClick={() => stack.back()}>
        <BackIcon />
      </RoundButton>
      <span className={styles.gap} />
      {isOnTop && <SwitchCameraButton label="Ganti Kamera" />}
      {isOnTop && <TorchButton />}
      {openHistory && (
        <RoundButton label="Riwayat Absen Kegiatan" onClick={openHistory}>
          <HistoryIcon />
        </RoundButton>
      )}
    </div>
  )
}

function TorchButton() {
  const { camera, isMirrored, isTorchOn } = useWatch(faceCameraProvider)
  const notifier = useNotifier(faceCameraProvider)
  if (!camera?.hasTorch || isMirrored) return null
  return (
    <RoundButton label="Lampu Kilat / Torch" onClick={() => void notifier.toggleTorch()}>
      {isTorchOn ? <FlashOnIcon className={styles.lit} /> : <FlashOffIcon />}
    </RoundButton>
  )
}

function ScanControls({ desk }: { desk: AttendanceDesk }) {
  const { scan } = desk.faces
  const isOn = usePart(scan.stateAtom, state => state.autoScanEnabled)
  const isProcessing = usePart(desk.stateAtom, isProcessingCard)
  const engine = useWatch(faceEngineProvider)
  const isEngineOnItsWay = engine.stage === 'loading'
  return (
    <div className={styles.controls}>
      <button type="button" className={styles.auto} data-on={isOn} onClick={() => scan.toggleAutoScan()}>
        {isOn ? <PauseIcon /> : <PlayIcon />}
        <span>{isOn ? 'Auto-Scan Aktif' : 'Auto-Scan Dijeda'}</span>
      </button>
      <button
        type="button"
        className={styles.manual}
        disabled={isProcessing || isEngineOnItsWay}
        onClick={() => void desk.faces.requestManualFaceScan()}
      >
        <CameraIcon />
        <span>{isEngineOnItsWay ? `Disiapkan ${Math.round(engine.progress * 100)}%` : 'Ambil Manual'}</span>
      </button>
    </div>
  )
}
