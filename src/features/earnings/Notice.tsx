import type { ReactNode } from 'react'
import { tintOf } from '@/ui/pieces'
import styles from './earnings.module.css'

interface NoticeProps {
  icon: ReactNode
  title?: string
  children: ReactNode
}

/** What one should know about the figures around it. */
export function Notice({ icon, title, children }: NoticeProps) {
  return (
    <div className={styles.notice} style={tintOf('#B26A00')}>
      {icon}
      <p>
        {title && <b>{title}</b>}
        {children}
      </p>
    </div>
  )
}
