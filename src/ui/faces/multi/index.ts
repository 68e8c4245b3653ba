/**
 * Several faces at once. Whoever records them makes a `MultiFaceScan` and shows it:
 *
 *     readonly scan = new MultiFaceScan(container, {
 *       attendedSantriIds: () => this.state.attendedSantriIds,
 *       onFacesRecognised: faces => this.record(faces),
 *     })
 *
 *     <MultiFaceScanner scan={desk.scan} />
 */
export { MultiFaceScanner } from './MultiFaceScanner'
export { MultiFaceScan, type RecognisedFace } from './multi-face-scan'
