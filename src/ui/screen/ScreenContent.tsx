import type { ReactNode } from 'react'
import styles from './screen.module.css'

interface ScreenContentProps {
  children: ReactNode
  /** The least width of a column, in points, for content that may stand side by side. */
  columns?: number
  /** "div" for one of several pages on a screen, because a screen has only one `main`. */
  as?: 'main' | 'div'
}

/** What a screen shows under its bar: blocks below each other, with the same margins everywhere. */
export function ScreenContent({ children, columns, as: Content = 'main' }: ScreenContentProps) {
  const template = columns && `repeat(auto-fit, minmax(min(100%, ${columns}px), 1fr))`
  return (
    <Content className={styles.content} style={{ gridTemplateColumns: template }}>
      {children}
    </Content>
  )
}
