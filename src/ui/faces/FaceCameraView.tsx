import { faceCameraProvider } from '@/core/camera'
import { CameraView, type CameraViewProps } from '../camera'
import { EngineNotice } from './EngineNotice'

/** The camera's picture on the face screens, with a word about the engine while it is not ready. */
export function FaceCameraView({ children, ...view }: CameraViewProps) {
  return (
    <CameraView of={faceCameraProvider} {...view}>
      {children}
      <EngineNotice />
    </CameraView>
  )
}
