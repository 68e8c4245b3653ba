import type { CSSProperties } from 'react'
import styles from './guide.module.css'

interface OvalCutoutProps {
  color: string
  /** Placed high and smaller, for a picture that fills the screen. */
  raised?: boolean
  /** Grows and shrinks a little while the face is being recognised. */
  pulsing?: boolean
}

/** Fills its parent: everything around an oval is darkened. */
export function OvalCutout({ color, raised = false, pulsing = false }: OvalCutoutProps) {
  return (
    <div
      className={raised ? styles.raisedCutout : styles.cutout}
      style={{ '--guide': color } as CSSProperties}
    >
      <div className={styles.oval} data-pulsing={pulsing} aria-hidden>
        <span className={styles.glow} />
        <span className={styles.line} />
        <Ticks />
      </div>
    </div>
  )
}

export const Ticks = () => (
  <>
    <span className={styles.acrossTicks} />
    <span className={styles.upTicks} />
  </>
)
