export { CameraView, type CameraViewProps } from './CameraView'
export { QrCamera } from './QrCamera'
