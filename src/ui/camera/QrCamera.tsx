import { useEffect, useEffectEvent, useState } from 'react'
import { codeCameraProvider } from '@/core/camera'
import { platformProvider } from '@/core/device'
import { useNotifier, useWatch } from '../state'
import { CameraView } from './CameraView'
import styles from './camera.module.css'

/** Often enough for a hand that holds still for a moment, and seldom enough for a cheap phone. */
const PAUSE_MS = 150

interface QrCameraProps {
  /** False while a code is being dealt with; the picture goes on. */
  isReading: boolean
  /** Gets the first code in the picture, also the same one again while it stays in view. */
  onCode: (text: string) => void
}

/** The camera's picture, in which QR codes are found. */
export function QrCamera(props: QrCameraProps) {
  return (
    <CameraView of={codeCameraProvider} texts={{ starting: 'Membuka kamera...' }}>
      <CodeWatch {...props} />
    </CameraView>
  )
}

function CodeWatch({ isReading, onCode }: QrCameraProps) {
  const { qr } = useWatch(platformProvider)
  const camera = useNotifier(codeCameraProvider)
  const [isReaderMissing, setReaderMissing] = useState(false)
  const report = useEffectEvent(onCode)
  useEffect(() => {
    if (!isReading) return
    const ended = new AbortController()
    const look = async (frame: ImageBitmap, signal: AbortSignal) => {
      const codes = await qr.read(frame).catch(() => null)
      if (signal.aborted) return
      setReaderMissing(codes === null)
      if (codes?.[0]) report(codes[0])
    }
    camera.watchFrames({ everyMs: PAUSE_MS, look }, ended.signal)
    return () => ended.abort()
  }, [isReading, qr, camera])
  return (
    isReaderMissing && (
      <p className={styles.problem} role="alert">
        Pembaca kode QR belum dapat dimuat. Hubungkan perangkat ke internet sebentar.
      </p>
    )
  )
}
