import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import styles from './pieces.module.css'

interface PortalSectionTileProps {
  section: { readonly label: string; readonly icon: ReactNode }
  count?: number
  selected: boolean
  onTap: () => void
}

/** An entry of the portal's menu; it lies on a dark panel. */
export function PortalSectionTile({ section, count, selected, onTap }: PortalSectionTileProps) {
  return (
    <button
      type="button"
      className={styles.section}
      aria-current={selected ? 'true' : undefined}
      onClick={onTap}
    >
      {section.icon}
      <span className={styles.sectionLabel}>{section.label}</span>
      {count !== undefined && <span className={styles.count}>{count}</span>}
    </button>
  )
}

export function PortalMessage({ message, onRetry }: { message: string; onRetry?: () => void }) {
  return (
    <div className={styles.portalMessage}>
      {message}
      {onRetry && (
        <Button className={styles.retry} onClick={onRetry}>
          Coba Lagi
        </Button>
      )}
    </div>
  )
}
