import type { CSSProperties, ReactNode } from 'react'
import styles from './pieces.module.css'
import { tintOf } from './tint'

export function ColorTag({ label, color }: { label: string; color: string }) {
  return (
    <span className={styles.tag} style={tintOf(color)}>
      {label}
    </span>
  )
}

export function InfoChip({ icon, label, color }: { icon: ReactNode; label: string; color: string }) {
  return (
    <span className={styles.chip} style={tintOf(color)}>
      {icon}
      {label}
    </span>
  )
}

interface HighlightedTextProps {
  text: string
  query: string
  style?: CSSProperties
  highlightStyle: CSSProperties
}

/** A text in which the first place that matches the search stands out. */
export function HighlightedText({ text, query, style, highlightStyle }: HighlightedTextProps) {
  const start = query ? text.toLowerCase().indexOf(query.toLowerCase()) : -1
  const end = start + query.length
  return (
    <span className={styles.line} style={style}>
      {start < 0 ? (
        text
      ) : (
        <>
          {text.slice(0, start)}
          <mark className={styles.match} style={highlightStyle}>
            {text.slice(start, end)}
          </mark>
          {text.slice(end)}
        </>
      )}
    </span>
  )
}
