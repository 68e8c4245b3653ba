import SwitchCameraIcon from '@mui/icons-material/CameraswitchOutlined'
import PauseIcon from '@mui/icons-material/Pause'
import PlayIcon from '@mui/icons-material/PlayArrow'
import type { CSSProperties, ReactNode } from 'react'
import { faceCameraProvider } from '@/core/camera'
import { faceEngineProvider } from '@/core/faces'
import { useNotifier, usePart, useWatch } from '../../state'
import { FaceCameraView } from '../FaceCameraView'
import { OvalCutout } from '../OvalCutout'
import type { FaceScan, FaceScanState } from './face-scan'
import { colourOf, textOf } from './looks'
import { RoundButton } from './RoundButton'
import styles from './scanner.module.css'

interface FaceScannerProps {
  scan: FaceScan
  /** Fills its parent; else it is a card of fixed height. */
  fullScreen?: boolean
  /** Pausing and changing the camera. A card always has them. */
  showControls?: boolean
  /** False for a page that has `ScanWords` in one column with its own controls. */
  showWords?: boolean
  /** Stands above the words about the face, on a full screen only. */
  label?: string
}

/** The camera with an oval for one face, and words for the person who stands before it. */
export function FaceScanner({
  scan,
  fullScreen = false,
  showControls = !fullScreen,
  showWords = true,
  label,
}: FaceScannerProps) {
  return (
    <div className={fullScreen ? styles.screen : styles.card}>
      <FaceCameraView>
        <Guide scan={scan} fullScreen={fullScreen} showControls={showControls}>
          {showWords && (
            <div className={styles.words}>
              {fullScreen && label && <span className={styles.label}>{label}</span>}
              <ScanWords scan={scan} makeWay={fullScreen} />
            </div>
          )}
        </Guide>
      </FaceCameraView>
    </div>
  )
}

interface GuideProps {
  scan: FaceScan
  fullScreen: boolean
  showControls: boolean
  children: ReactNode
}

/** Watches the scan inside the camera's view: both rest while another page covers this one. */
function Guide({ scan, fullScreen, showControls, children }: GuideProps) {
  const state = useWatch(scan.stateAtom)
  const colour = colourOf[state.guideState]
  return (
    <div className={styles.guide} style={{ '--guide': colour } as CSSProperties}>
      <OvalCutout color={colour} raised={fullScreen} pulsing={state.guideState === 'analyzing'} />
      {showControls && <ControlBar scan={scan} state={state} />}
      {children}
    </div>
  )
}

/**
 * What the person who stands there is to do; with `makeWay` not while a result is told. Show it on the page on top
 * only.
 */
export function ScanWords({ scan, makeWay = true }: { scan: FaceScan; makeWay?: boolean }) {
  const state = useWatch(scan.stateAtom)
  const isRunning = usePart(faceCameraProvider, ({ stage }) => stage === 'running')
  const isReady = useWatch(faceEngineProvider).stage === 'ready'
  const isTold = makeWay && state.isResultShown && !['analyzing', 'unmatched'].includes(state.guideState)
  return (
    <span
      className={styles.status}
      style={{ '--guide': colourOf[state.guideState] } as CSSProperties}
      role="status"
      hidden={!isRunning || !isReady || isTold}
    >
      {textOf(state)}
    </span>
  )
}

function ControlBar({ scan, state: { autoScanEnabled } }: { scan: FaceScan; state: FaceScanState }) {
  return (
    <div className={styles.controls}>
      <span className={styles.auto}>{autoScanEnabled ? 'AUTO-SCAN AKTIF' : 'DIJEDA'}</span>
      <RoundButton
        label={autoScanEnabled ? 'Jeda Auto-Scan' : 'Lanjutkan Auto-Scan'}
        onClick={() => scan.toggleAutoScan()}
      >
        {autoScanEnabled ? <PauseIcon /> : <PlayIcon />}
      </RoundButton>
      <SwitchCameraButton label="Ganti Kamera (Depan/Belakang)" />
    </div>
  )
}

/** Nothing on a device with one camera. Watching the camera keeps it on, so show it on the page on top only. */
export function SwitchCameraButton({ label }: { label: string }) {
  const canSwitch = usePart(faceCameraProvider, state => state.canSwitch)
  const camera = useNotifier(faceCameraProvider)
  if (!canSwitch) return null
  return (
    <RoundButton label={label} onClick={() => void camera.switchCamera()}>
      <SwitchCameraIcon />
    </RoundButton>
  )
}
