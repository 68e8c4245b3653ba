import Button from '@mui/material/Button'
import { engineFailureText, faceEngineProvider } from '@/core/faces'
import { useNotifier, useWatch } from '../state'
import styles from './camera.module.css'

/** Says why no face is found yet: the first use on a device downloads the engine. */
export function EngineNotice() {
  const { stage, progress } = useWatch(faceEngineProvider)
  const engine = useNotifier(faceEngineProvider)
  if (stage === 'ready') return null
  const isFailed = stage === 'failed'
  return (
    <div className={styles.notice} role={isFailed ? 'alert' : 'status'}>
      <span>
        {isFailed
          ? engineFailureText
          : `Menyiapkan sensor pendeteksi wajah... ${Math.round(progress * 100)}%`}
      </span>
      {isFailed && (
        <Button color="inherit" size="small" onClick={() => void engine.initFaceEngine()}>
          Coba Lagi
        </Button>
      )}
    </div>
  )
}
