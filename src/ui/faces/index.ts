/**
 * What every face screen draws. `FaceCameraView` shows the camera, and says when the camera or the face engine is
 * not ready; what lies over the picture is its child:
 *
 *     <FaceCameraView>
 *       <FaceGuideAnimation evaluation={pose} progress={0} capturing={false}>…under the oval…</FaceGuideAnimation>
 *     </FaceCameraView>
 *
 * `./scanner` is built on it: it recognises one person after the other. `./multi` recognises all in view at once.
 *
 * Watch the screen's own notifier in that child too, so that it rests while another page covers this one.
 */
export { guideColour } from './colours'
export { FaceCameraView } from './FaceCameraView'
export { FaceGuideAnimation } from './FaceGuideAnimation'
export { OvalCutout } from './OvalCutout'
