import type { ReactNode } from 'react'
import styles from './pieces.module.css'

interface InfoNoteProps {
  icon: ReactNode
  title?: string
  children: ReactNode
}

/** Something worth knowing about the screen, at its end. */
export function InfoNote({ icon, title, children }: InfoNoteProps) {
  return (
    <aside className={styles.note}>
      {icon}
      <div>
        {title && <strong>{title}</strong>}
        <p>{children}</p>
      </div>
    </aside>
  )
}
