import { notifierProvider } from '@/core/state'
import { CameraNotifier } from './camera-notifier'

export type { CameraState } from './camera-notifier'
export { cameraPermissionProvider } from './permission-notifier'

const cameraFacing = (preferred: 'user' | 'environment') =>
  notifierProvider((_watch, container) => new CameraNotifier(container, preferred))

export type CameraProvider = ReturnType<typeof cameraFacing>

/** The camera of the face screens: it starts with the one that faces the person. */
export const faceCameraProvider = cameraFacing('user')
/** That of the screens that read codes. */
export const codeCameraProvider = cameraFacing('environment')
