import NoPhotographyIcon from '@mui/icons-material/NoPhotographyOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { type ReactNode, useCallback } from 'react'
import type { CameraProvider, CameraState } from '@/core/camera'
import { useIsOnTop } from '../pages'
import { useNotifier, useWatch } from '../state'
import styles from './camera.module.css'

export interface CameraTexts {
  starting: string
  /** The device has no camera at all. */
  missing: string
  failed: (reason: string) => string
}

export interface CameraViewProps {
  texts?: Partial<CameraTexts>
  /** Lies over the picture: a guide, boxes, buttons. */
  children?: ReactNode
}

const usual: CameraTexts = {
  starting: 'Menginisialisasi Kamera Langsung...',
  missing: 'Tidak ada sensor kamera yang terdeteksi di perangkat ini.',
  failed: reason => `Gagal mengakses kamera: ${reason}. Pastikan izin kamera aktif.`,
}

/**
 * The camera's picture, which fills the nearest positioned parent. A covered page removes it, so that the page on top
 * can use the camera.
 */
export function CameraView(props: CameraViewProps & { of: CameraProvider }) {
  return useIsOnTop() ? <RunningView {...props} /> : null
}

function RunningView({ of, texts, children }: CameraViewProps & { of: CameraProvider }) {
  const state = useWatch(of)
  const camera = useNotifier(of)
  const words = { ...usual, ...texts }
  if (state.stage === 'starting') {
    return (
      <div className={styles.panel} role="status">
        <CircularProgress size={42} thickness={3} />
        <p>{words.starting}</p>
      </div>
    )
  }
  if (!state.camera) {
    return (
      <div className={styles.panel} role="alert">
        <NoPhotographyIcon className={styles.off} />
        <p>{failureText(state, words)}</p>
        <Button variant="contained" startIcon={<RefreshIcon />} onClick={() => void camera.startCamera()}>
          Coba Lagi
        </Button>
      </div>
    )
  }
  return (
    <div className={styles.view}>
      <CameraPicture stream={state.camera.stream} isMirrored={state.isMirrored} />
      {children}
    </div>
  )
}

function failureText({ failure }: CameraState, { missing, failed }: CameraTexts): string {
  if (!failure) return 'Kamera tidak tersedia.'
  return failure.isMissing ? missing : failed(failure.reason)
}

function CameraPicture({ stream, isMirrored }: { stream: MediaStream; isMirrored: boolean }) {
  const show = useCallback(
    (video: HTMLVideoElement | null) => {
      if (video && stream instanceof MediaStream) video.srcObject = stream
    },
    [stream],
  )
  return (
    <video
      ref={show}
      className={isMirrored ? styles.mirrored : styles.picture}
      autoPlay
      muted
      playsInline
      disablePictureInPicture
      aria-hidden
    />
  )
}
