import type { ReactNode } from 'react'
import styles from './screen.module.css'

interface ScreenContentProps {
  children: ReactNode
  /** The least width of a column, in points, for content that may stand side by side. */
  columns?: number
}

/** What a screen shows under its bar: blocks below each other, with the same margins everywhere. */
export function ScreenContent({ children, columns }: ScreenContentProps) {
  const template = columns && `repeat(auto-fit, minmax(min(100%, ${columns}px), 1fr))`
  return (
    <main className={styles.content} style={{ gridTemplateColumns: template }}>
      {children}
    </main>
  )
}
