/*
 * Lays out an icon, a title and, where given, a reason and one button. `LoadFailure` and
 * `MonitoringEmptyState` both build on it and differ only in what they pass in. It keeps no state,
 * and a tap goes straight to `action.run`.
 */
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { tintOf } from '../pieces'
import styles from './lists.module.css'

interface ListMessageProps {
  icon: ReactNode
  title: string
  message?: string
  /**
   * Left undefined, no button is drawn, as when `MonitoringEmptyState` gets no `onRetry`.
   */
  action?: { label: string; icon: ReactNode; run: () => void }
  accentColor?: string
  /**
   * `LoadFailure` passes `alert`, so that screen readers announce the failure. Without a role the
   * message is ordinary text.
   */
  role?: 'alert' | 'status'
}

/** What stands in the place of a list that has nothing to show. */
export function ListMessage(props: ListMessageProps) {
  const { icon, title, message, action, accentColor, role } = props
  return (
    <div className={styles.message} style={tintOf(accentColor)} role={role}>
      <span className={styles.messageIcon} aria-hidden>
        {icon}
      </span>
      <p className={styles.messageTitle}>{title}</p>
      {message && <p className={styles.messageText}>{message}</p>}
      {action && (
        <Button size="small" startIcon={action.icon} className={styles.messageAction} onClick={action.run}>
          {action.label}
        </Button>
      )}
    </div>
  )
}
