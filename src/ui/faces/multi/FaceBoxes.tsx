import { type CSSProperties, useCallback, useState } from 'react'
import { faceCameraProvider } from '@/core/camera'
import type { FaceBox } from '@/platform/faces'
import type { PictureSize } from '@/platform/pictures'
import { usePart, useWatch } from '../../state'
import { faceColours } from '../colours'
import styles from './multi.module.css'
import type { MultiFaceScan, TrackedFaceBox } from './multi-face-scan'
import { captionTop, cornerBrackets, mapFaceBoxToView } from './place'
import type { TrackedFaceVisualStatus } from './tracked-face'

const colourOf: Readonly<Record<TrackedFaceVisualStatus, string>> = {
  detecting: faceColours.looking,
  analyzing: faceColours.looking,
  matched: faceColours.good,
  alreadyScanned: faceColours.done,
  ambiguous: faceColours.correctable,
  poseWarning: faceColours.correctable,
  unmatched: faceColours.fault,
}

/** As the style sheet draws it. Where people have their text larger, the caption grows around its middle. */
const CAPTION_HEIGHT = 24

/** Frames everybody in view and says who they are. Watches the scan: it rests while another page covers this one. */
export function FaceBoxes({ scan }: { scan: MultiFaceScan }) {
  const { faceBoxes, lastFrameSize } = useWatch(scan.stateAtom)
  const isMirrored = usePart(faceCameraProvider, state => state.isMirrored)
  const [view, setView] = useState({ width: 0, height: 0 })
  const measure = useCallback((area: HTMLDivElement) => {
    const sizes = new ResizeObserver(() => setView({ width: area.clientWidth, height: area.clientHeight }))
    sizes.observe(area)
    return () => sizes.disconnect()
  }, [])
  return (
    <div ref={measure} className={styles.boxes}>
      {view.width > 0 &&
        faceBoxes.map(face => {
          const box = mapFaceBoxToView(view, face.box, lastFrameSize, isMirrored)
          return <Face key={face.key} face={face} box={box} view={view} />
        })}
    </div>
  )
}

interface FaceProps {
  face: TrackedFaceBox
  /** In the view. */
  box: FaceBox
  view: PictureSize
}

function Face({ face: { status, label, sublabel }, box, view }: FaceProps) {
  const { left, top, right, bottom } = box
  const [width, middle] = [right - left, (left + right) / 2]
  const look = { '--status': colourOf[status] } as CSSProperties
  const place = {
    top: captionTop(box, CAPTION_HEIGHT, view.height),
    left: middle,
    maxWidth: Math.max(120, width + 64) + 16,
    // Percentages are the caption's own width: it stays within the view.
    translate: `clamp(${8 - middle}px, -50%, calc(${view.width - 8 - middle}px - 100%)) calc(${CAPTION_HEIGHT / 2}px - 50%)`,
  }
  return (
    <div style={look}>
      <svg aria-hidden>
        <rect x={left} y={top} width={width} height={bottom - top} rx={14} />
        <path d={cornerBrackets(box)} />
      </svg>
      <span className={styles.caption} style={place} data-status={status}>
        {sublabel ? `${label} • ${sublabel}` : label}
      </span>
    </div>
  )
}
