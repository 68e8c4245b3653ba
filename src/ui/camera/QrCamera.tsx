import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { platformProvider } from '@/core/device'
import type { QrReader } from '@/platform/qr'
import { useWatch } from '../state'
import { CameraPreview } from './CameraPreview'
import styles from './camera.module.css'
import type { LiveCameraProvider } from './live-camera'

/** Often enough for a hand that holds still for a moment, and seldom enough for a cheap phone. */
const PAUSE_MS = 150

interface QrCameraProps {
  of: LiveCameraProvider
  /** False while a code is being dealt with; the picture goes on. */
  isReading: boolean
  /** Gets the first code in the picture, also the same one again while it stays in view. */
  onCode: (text: string) => void
}

/** The camera's picture, in which QR codes are found. */
export function QrCamera({ of, isReading, onCode }: QrCameraProps) {
  const { qr } = useWatch(platformProvider)
  const video = useRef<HTMLVideoElement | null>(null)
  const [isReaderMissing, setReaderMissing] = useState(false)
  const report = useEffectEvent(onCode)
  useEffect(() => {
    if (!isReading) return
    const ended = new AbortController()
    void watchForCodes(() => video.current, qr, ended.signal, {
      found: text => report(text),
      failed: setReaderMissing,
    })
    return () => ended.abort()
  }, [isReading, qr])
  return (
    <>
      <CameraPreview of={of} ref={video} />
      {isReaderMissing && (
        <p className={styles.problem} role="alert">
          Pembaca kode QR belum dapat dimuat. Hubungkan perangkat ke internet sebentar.
        </p>
      )}
    </>
  )
}

interface Outcome {
  found: (text: string) => void
  failed: (isFailing: boolean) => void
}

async function watchForCodes(
  video: () => HTMLVideoElement | null,
  qr: QrReader,
  signal: AbortSignal,
  { found, failed }: Outcome,
): Promise<void> {
  while (!signal.aborted) {
    const picture = video()
    if (picture && picture.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) {
      const codes = await qr.read(picture).catch(() => null)
      if (signal.aborted) return
      failed(codes === null)
      if (codes?.[0]) found(codes[0])
    }
    await new Promise(resolve => setTimeout(resolve, PAUSE_MS))
  }
}
