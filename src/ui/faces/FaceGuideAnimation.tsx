import type { CSSProperties, ReactNode } from 'react'
import type { FacePoseEvaluation, FacePoseStatus } from '@/core/faces'
import { guideColour } from './colours'
import styles from './guide.module.css'
import { Ticks } from './OvalCutout'

interface FaceGuideProps {
  evaluation: FacePoseEvaluation
  /** How far the hold before a capture has come, from 0 to 1. */
  progress: number
  capturing: boolean
  /** Stands under the oval, wherever that ends. */
  children?: ReactNode
}

/** Fills its parent: an oval for the face, and a figure that shows how to move into it. */
export function FaceGuideAnimation({ evaluation, progress, capturing, children }: FaceGuideProps) {
  const ring = Math.min(Math.max(progress, 0), 1)
  const look = { '--guide': guideColour(evaluation, capturing), '--progress': ring } as CSSProperties
  return (
    <div className={styles.guide} style={look}>
      <div className={styles.oval} data-perfect={evaluation.isPerfect} aria-hidden>
        <span className={styles.glow} />
        <span className={styles.line} />
        <Ticks />
        <span className={styles.cross} />
        {ring > 0 && (
          <span className={styles.ring}>
            <span />
          </span>
        )}
        <Guidance status={evaluation.status} />
      </div>
      {children && <div className={styles.below}>{children}</div>}
    </div>
  )
}

type Direction = 'right' | 'left' | 'up' | 'down'

/** Where the chevrons stand, from the oval's middle, and where they drift. */
const chevrons: Partial<Record<FacePoseStatus, [x: string, y: string, to: Direction]>> = {
  offCenterLeft: ['-35px', '0px', 'right'],
  offCenterRight: ['35px', '0px', 'left'],
  offCenterUp: ['0px', '-35px', 'down'],
  offCenterDown: ['0px', '35px', 'up'],
  pitchDown: ['0px', '0.65 * var(--oval) - 24px', 'up'],
  pitchUp: ['0px', '24px - 0.65 * var(--oval)', 'down'],
  yawLeft: ['20px - 0.5 * var(--oval)', '0px', 'right'],
  yawRight: ['0.5 * var(--oval) - 20px', '0px', 'left'],
}
const turns = { right: 0, down: 90, left: 180, up: 270 }

function Guidance({ status }: { status: FacePoseStatus }) {
  if (status === 'tooFar' || status === 'tooClose') return <span className={styles[status]} />
  if (status === 'tiltedClockwise' || status === 'tiltedCounterClockwise') {
    return (
      <svg className={styles[status]} viewBox="-50 -50 100 100" aria-hidden>
        <path d="M-31.1-31.1A44 44 0 0 1 25.9-35.6" />
        <path d="M25.9-35.6l-1.7-3.9-2.5 3.4z" />
        <path d="M31.1 31.1A44 44 0 0 1-25.9 35.6" />
        <path d="M-25.9 35.6l1.7 3.9 2.5-3.4z" />
      </svg>
    )
  }
  const place = chevrons[status]
  if (!place) return null
  const [x, y, to] = place
  const transform = `translate(calc(${x}), calc(${y})) rotate(${turns[to]}deg)`
  return (
    <svg className={styles.chevrons} style={{ transform }} viewBox="-40 -40 80 80" aria-hidden>
      <path d="M-10-14L0 0L-10 14M-22-14L-12 0L-22 14" />
    </svg>
  )
}
