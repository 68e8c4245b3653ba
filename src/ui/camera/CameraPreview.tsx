import { type Ref, useEffect, useImperativeHandle, useRef, useSyncExternalStore } from 'react'
import { platformProvider } from '@/core/device'
import { ListMessage } from '../lists'
import { useIsOnTop } from '../pages'
import { useNotifier, useWatch } from '../state'
import styles from './camera.module.css'
import type { LiveCameraProvider } from './live-camera'

interface CameraPreviewProps {
  of: LiveCameraProvider
  /** The playing video, for those who look into its pictures; null while there is none. */
  ref?: Ref<HTMLVideoElement | null>
}

/** Fills its box with what the camera sees. The device is let go while the page is covered or out of sight. */
export function CameraPreview(props: CameraPreviewProps) {
  const isOnTop = useIsOnTop()
  const isInSight = useIsInSight()
  return <div className={styles.preview}>{isOnTop && isInSight && <RunningCamera {...props} />}</div>
}

function RunningCamera({ of, ref }: CameraPreviewProps) {
  const { stage, camera } = useWatch(of)
  const live = useNotifier(of)
  const video = useRef<HTMLVideoElement>(null)
  useImperativeHandle<HTMLVideoElement | null, HTMLVideoElement | null>(
    ref,
    () => (camera ? video.current : null),
    [camera],
  )
  useEffect(() => {
    if (!video.current || !camera) return
    video.current.srcObject = camera.stream
    // It may be taken away again before its first picture.
    void video.current.play().catch(() => undefined)
  }, [camera])
  if (stage === 'failed') {
    return (
      <ListMessage
        role="alert"
        icon={null}
        title="Kamera tidak dapat dibuka"
        message="Tutup aplikasi lain yang memakai kamera, lalu coba lagi."
        action={{ label: 'Coba Lagi', icon: null, run: () => void live.restart() }}
      />
    )
  }
  // A person before a mirror expects the mirror's picture.
  return <video ref={video} muted playsInline data-mirrored={camera?.facing === 'user' || undefined} />
}

function useIsInSight(): boolean {
  const { lifecycle } = useWatch(platformProvider)
  return useSyncExternalStore(
    changed => {
      const ended = new AbortController()
      lifecycle.watch(changed, ended.signal)
      return () => ended.abort()
    },
    () => lifecycle.current === 'resumed',
  )
}
