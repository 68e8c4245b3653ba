import { FaceCameraView } from '../FaceCameraView'
import { FaceBoxes } from './FaceBoxes'
import type { MultiFaceScan } from './multi-face-scan'

const texts = {
  starting: 'Menyiapkan Kamera Multi-Face HD...',
  missing: 'Tidak ada kamera yang terdeteksi di perangkat ini.',
}

/** The camera's picture, covering the nearest positioned parent, with a box and a name for everybody in it. */
export function MultiFaceScanner({ scan }: { scan: MultiFaceScan }) {
  return (
    <FaceCameraView texts={texts}>
      <FaceBoxes scan={scan} />
    </FaceCameraView>
  )
}
