import type { CSSProperties, ReactNode } from 'react'
import styles from './lists.module.css'

interface CenteredContentProps {
  children: ReactNode
  padding?: CSSProperties['padding']
}

/** Keeps lists readable on wide screens. */
export function CenteredContent({ children, padding }: CenteredContentProps) {
  return (
    <div className={styles.centered} style={{ padding }}>
      {children}
    </div>
  )
}
