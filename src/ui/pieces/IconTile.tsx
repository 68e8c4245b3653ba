import type { CSSProperties, ReactNode } from 'react'
import styles from './icon-tile.module.css'
import { tintOf } from './tint'

interface IconTileProps {
  children: ReactNode
  /** In points. */
  size?: number
  /** That of the piece around it when not given. */
  color?: string
}

/** An icon on a small square of its own tint; the text beside it says what it means. */
export function IconTile({ children, size = 44, color }: IconTileProps) {
  const look = { '--size': `${size}px`, ...(color && tintOf(color)) } as CSSProperties
  return (
    <span className={styles.tile} style={look} aria-hidden>
      {children}
    </span>
  )
}
