import type { ReactNode } from 'react'
import styles from './gauges.module.css'

const within = (percent: number) => Math.min(Math.max(percent, 0), 100)

/** Hidden from screen readers, because the figures beside it say the same. */
export function Bar({ share }: { share: number }) {
  return (
    <span className={styles.bar} aria-hidden>
      <span style={{ width: `${within(share * 100)}%` }} />
    </span>
  )
}

interface RingProps {
  percent: number
  /** In points. Larger letters widen it. */
  size?: number
  /** The figure inside. */
  children: ReactNode
}

export function Ring({ percent, size = 88, children }: RingProps) {
  const shown = within(percent)
  return (
    <span className={styles.ring} style={{ minWidth: size, paddingInline: size * 0.2 }}>
      <svg viewBox="0 0 36 36" aria-hidden>
        <circle cx="18" cy="18" r="15.5" />
        {shown > 0 && <circle cx="18" cy="18" r="15.5" pathLength="100" strokeDasharray={`${shown} 100`} />}
      </svg>
      {children}
    </span>
  )
}
