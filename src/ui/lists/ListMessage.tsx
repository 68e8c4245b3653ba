import Button from '@mui/material/Button'
import type { CSSProperties, ReactNode } from 'react'
import styles from './lists.module.css'

interface ListMessageProps {
  icon: ReactNode
  title: string
  message: string
  action?: { label: string; icon: ReactNode; run: () => void }
  accentColor?: string
  role?: 'alert' | 'status'
}

/** What stands in the place of a list that has nothing to show. */
export function ListMessage(props: ListMessageProps) {
  const { icon, title, message, action, accentColor = 'var(--brand)', role } = props
  return (
    <div className={styles.message} style={{ '--tint': accentColor } as CSSProperties} role={role}>
      <span className={styles.messageIcon} aria-hidden>
        {icon}
      </span>
      <p className={styles.messageTitle}>{title}</p>
      <p className={styles.messageText}>{message}</p>
      {action && (
        <Button size="small" startIcon={action.icon} style={{ color: accentColor }} onClick={action.run}>
          {action.label}
        </Button>
      )}
    </div>
  )
}
