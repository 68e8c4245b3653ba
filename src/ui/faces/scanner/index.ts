/**
 * One face at a time. Whoever wants to know who stands there makes a `FaceScan` and shows it:
 *
 *     readonly scan = new FaceScan(container, {
 *       isProcessing: () => this.state.stage === 'processing',
 *       onFaceResult: (student, similarity, photo) => void this.record(student, similarity, photo),
 *     })
 *
 *     <FaceScanner scan={desk.scan} />                                  a card with its own controls
 *     <FaceScanPage scan={…} title="…" problem={…} onProblemClosed={…} />   a page that is nothing else
 *
 * An owner with controls of its own calls the scan (`toggleAutoScan`, `requestScannerFrame`) and the camera
 * (`faceCameraProvider`: `switchCamera`, `toggleTorch`). Watch their states on the page on top only.
 */
export { FaceScanner, ScanWords, SwitchCameraButton } from './FaceScanner'
export { FaceScanPage } from './FaceScanPage'
export { FaceScan } from './face-scan'
export { RoundButton } from './RoundButton'
