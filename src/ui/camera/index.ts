export { CameraGate, openPermissionSettings } from './CameraGate'
export { CameraView, type CameraViewProps } from './CameraView'
export { QrCamera } from './QrCamera'
export { CodeCameraBar, GlassButton, ScanHint, ScanPage, ScanWindow } from './scan-page'
