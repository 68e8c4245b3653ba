import BackIcon from '@mui/icons-material/ArrowBack'
import FlipIcon from '@mui/icons-material/CameraswitchOutlined'
import TorchOffIcon from '@mui/icons-material/FlashlightOff'
import TorchOnIcon from '@mui/icons-material/FlashlightOn'
import AutoIcon from '@mui/icons-material/HdrAuto'
import CameraIcon from '@mui/icons-material/PhotoCamera'
import WarningIcon from '@mui/icons-material/WarningAmber'
import Tooltip from '@mui/material/Tooltip'
import { type CSSProperties, useState } from 'react'
import { faceCameraProvider } from '@/core/camera'
import type { SantriModel } from '@/core/database'
import { faceEngineProvider } from '@/core/faces'
import { GlassButton } from '@/ui/camera'
import { FaceCameraView, FaceGuideAnimation, guideColour } from '@/ui/faces'
import { snackbarsProvider } from '@/ui/overlays'
import { pageStackProvider, useIsOnTop } from '@/ui/pages'
import { firstLetter } from '@/ui/photos'
import { useContainer, useNotifier, usePart, useWatch } from '@/ui/state'
import type { CameraSlot } from '../samples'
import styles from './camera.module.css'
import { EnrollmentCapture } from './capture'
import { iconOf } from './icons'
import { Review } from './Review'

interface FaceEnrollmentCameraProps {
  student: SantriModel
  slot: CameraSlot
}

const cameraTexts = {
  starting: 'Menyiapkan Sensor Biometrik...',
  failed: (reason: string) => `Gagal membuka kamera: ${reason}. Pastikan izin kamera telah diberikan.`,
}

/** Takes one photo of one student; the page closes with it. */
export function FaceEnrollmentCamera({ student, slot }: FaceEnrollmentCameraProps) {
  const container = useContainer()
  const [capture] = useState(() => new EnrollmentCapture(container, slot))
  // A page that covers this one may need the camera.
  return useIsOnTop() ? <Camera capture={capture} student={student} slot={slot} /> : null
}

function Camera({ capture, student, slot }: FaceEnrollmentCameraProps & { capture: EnrollmentCapture }) {
  const captured = usePart(capture.stateAtom, state => state.captured)
  return (
    <main className={styles.page}>
      <div className={styles.live} inert={captured !== null}>
        <FaceCameraView texts={cameraTexts}>
          <Guide capture={capture} slot={slot} />
        </FaceCameraView>
        <TopBar capture={capture} student={student} />
        <Shutter capture={capture} />
      </div>
      {captured && <Review capture={capture} captured={captured} student={student} slot={slot} />}
    </main>
  )
}

function Guide({ capture, slot }: { capture: EnrollmentCapture; slot: CameraSlot }) {
  const { stage, currentEvaluation, holdProgress, livePercentage } = useWatch(capture.stateAtom)
  const isReady = useWatch(faceEngineProvider).stage === 'ready'
  const isCapturing = stage === 'capturing'
  const colour = guideColour(currentEvaluation, isCapturing)
  return (
    <FaceGuideAnimation evaluation={currentEvaluation} progress={holdProgress} capturing={isCapturing}>
      <div className={styles.banner} hidden={!isReady} style={{ '--guide': colour } as CSSProperties}>
        {iconOf(currentEvaluation, isCapturing)}
        <span className={styles.slot}>{slot === 'slot3' ? 'Slot 3: Miring' : 'Slot 2: Depan'}</span>
        <span role="status">
          {currentEvaluation.isPerfect
            ? `Sempurna (${livePercentage.toFixed(0)}%)! Tahan...`
            : currentEvaluation.guidance}
        </span>
      </div>
    </FaceGuideAnimation>
  )
}

function TopBar({ capture, student }: { capture: EnrollmentCapture; student: SantriModel }) {
  const { camera, isTorchOn, canSwitch } = useWatch(faceCameraProvider)
  const operations = useNotifier(faceCameraProvider)
  const pages = useNotifier(pageStackProvider)
  return (
    <header className={styles.bar}>
      <GlassButton label="Kembali" icon={<BackIcon />} onClick={() => pages.back()} />
      <div className={styles.student}>
        <span aria-hidden>{student.nama ? firstLetter(student.nama) : 'S'}</span>
        <div>
          <h1>{student.nama}</h1>
          <p>NIS: {student.noInduk}</p>
        </div>
      </div>
      {camera?.facing === 'environment' && camera.hasTorch && (
        <GlassButton
          label={isTorchOn ? 'Matikan Senter' : 'Nyalakan Senter'}
          icon={isTorchOn ? <TorchOnIcon /> : <TorchOffIcon />}
          isOn={isTorchOn}
          onClick={() => void operations.toggleTorch()}
        />
      )}
      {canSwitch && (
        <GlassButton
          label="Balik Kamera (Depan / Belakang)"
          icon={<FlipIcon />}
          onClick={() => capture.switchCamera()}
        />
      )}
    </header>
  )
}

function Shutter({ capture }: { capture: EnrollmentCapture }) {
  const container = useContainer()
  const { currentEvaluation, holdProgress } = useWatch(capture.stateAtom)
  const isRunning = usePart(faceCameraProvider, state => state.camera !== null)
  const take = async () => {
    if (await capture.captureNow()) return
    container.get(snackbarsProvider.notifier).show({
      text: `Syarat belum terpenuhi: ${currentEvaluation.guidance}`,
      icon: <WarningIcon style={{ color: '#f59e0b' }} />,
      colour: '#1e293b',
      durationMs: 2000,
    })
  }
  return (
    <footer className={styles.bottom} data-perfect={currentEvaluation.isPerfect}>
      <button
        type="button"
        className={styles.shutter}
        style={{ '--progress': holdProgress } as CSSProperties}
        aria-label="Ambil Foto"
        disabled={!isRunning}
        onClick={() => void take()}
      >
        <CameraIcon />
      </button>
      <Tooltip title="Auto-capture aktif saat posisi stabil">
        <span className={styles.auto} role="img" aria-label="Auto-capture aktif saat posisi stabil">
          <AutoIcon />
        </span>
      </Tooltip>
    </footer>
  )
}
