/**
 * Faces on this device, and what the school's server adds to them: `onlineFacesProvider` asks its face service who
 * somebody is (see `./online`), `faceTemplateSyncProvider` brings what other devices have enrolled.
 *
 * A screen that recognises people watches `faceEngineProvider` (its first use downloads the engine, each use asks
 * for new faces) and `faceCameraProvider` (`core/camera`), and shows both with `FaceCameraView` (`ui/faces`). Its
 * notifier looks at the pictures:
 *
 *     camera.watchFrames({ everyMs: 150, look: async (frame, signal) => {
 *       const light = checkFrameLighting(platform, frame)
 *       const seen = await evaluateLiveFrame(platform, frame, { tracker, isMirrored, farRange: true })
 *       if (!seen.face || !seen.pose?.isPerfect || light.isBlurry) return
 *       const embedding = await platform.faceEngine.embedFace(frame, seen.face)
 *       await biometrics.warmUpFaceCache()
 *       const match = biometrics.matchCachedTemplates(embedding)
 *     } }, watching)
 *
 * What is stored of a face comes from `embedPhoto` and goes through `updateSantriFaceEmbedding`.
 */
export { compareByOverlap, compareFaceArea, faceBoxIoU } from '@/platform/face-engine/boxes'
export { FaceBiometrics, faceBiometricsProvider, type StoredFace } from './biometrics'
export { type BlurDetectionResult, detectBlur } from './blur'
export {
  DEVICE_MODEL,
  type Embedding,
  isFaceEmbeddingPresent,
  isTemplateModelCompatible,
  parseEmbeddingText,
  weightedMeanEmbedding,
} from './embedding'
export { engineFailureText, faceEngineProvider, fetchFaceEngine } from './engine-notifier'
export { checkFrameLighting, type FrameLightingCheck } from './frame-lighting'
export { evaluateImageQuality, type ImageQuality } from './image-quality'
export { evaluateLiveFrame, type LiveFrameEvaluation } from './live-frame'
export {
  type FaceMatchResult,
  type FaceTemplate,
  findBestFaceMatch,
  isCompatibleTemplate,
  isSameFace,
  MATCH_SIMILARITY,
} from './matcher'
export { onlineFacesProvider } from './online'
export {
  type FaceVerifyResponse,
  hasMatchedNobody,
  isServiceInTrouble,
  type MultiFaceBatchResult,
  type OnlineFaceMatch,
} from './online-answers'
export { santriFromCandidate } from './online-student'
export {
  cameraFrameToJpeg,
  compressFaceImage,
  cropBiometricSample,
  faceSnapshot,
  normalizePhoto,
  normalizePhotoHighRes,
} from './photos'
export { type FacePoseEvaluation, type FacePoseStatus, noFacePose } from './pose'
export { computeFaceEmbedding, embedPhoto } from './recognise'
export { loadSamplePhotoBytes, slotWeights } from './sample-photos'
export { faceTemplateSyncProvider } from './template-sync'
export { FaceTracker, type TrackedFace } from './tracking'
