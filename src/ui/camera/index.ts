export { CameraPreview } from './CameraPreview'
export { type LiveCameraProvider, liveCamera } from './live-camera'
export { QrCamera } from './QrCamera'
