import type { ReactNode } from 'react'
import { ListCard } from '@/ui/lists'
import { RecordSheet, type RecordStatus, StatusTag, toneColours } from '@/ui/monitoring'
import { overlaysProvider } from '@/ui/overlays'
import { IconTile } from '@/ui/pieces'
import { useNotifier } from '@/ui/state'
import styles from './excuses.module.css'

interface ExcuseCardProps {
  isActive: boolean
  status: RecordStatus
  /** Left out where the family knows who it is. */
  icon?: ReactNode
  title: string
  text?: ReactNode
  children: ReactNode
  /** The sheet that opens with a tap. Its `status` replaces the label of the badge. */
  sheet: { readonly title: string; readonly status?: string; readonly rows: ReactNode }
}

/** One excuse; those that still go on stand out. */
export function ExcuseCard({ isActive, status, icon, title, text, children, sheet }: ExcuseCardProps) {
  const overlays = useNotifier(overlaysProvider)
  const open = () =>
    void overlays.sheet(
      close => (
        <RecordSheet
          title={sheet.title}
          status={{ ...status, label: sheet.status ?? status.label }}
          close={close}
        >
          {sheet.rows}
        </RecordSheet>
      ),
      { label: sheet.title, width: 560 },
    )
  return (
    <ListCard
      accentColor={isActive ? toneColours[status.tone] : 'var(--outline)'}
      isOutlined={isActive}
      lead={icon && <IconTile>{icon}</IconTile>}
      title={title}
      text={text}
      trailing={<StatusTag {...status} />}
      onOpen={open}
    >
      {children}
    </ListCard>
  )
}

/** A longer text in a sheet. */
export const sheetNote = (label: string, note: string) => (
  <section className={styles.note}>
    <b>{label}:</b>
    <p>{note}</p>
  </section>
)
