import type { ReactNode } from 'react'
import { SheetTitle } from '@/ui/overlays'
import styles from './finance.module.css'

interface DetailSheetProps {
  title: string
  text?: string
  /** Its lines, from `buildDetailRow`. */
  children: ReactNode
  /** The buttons at its end, of equal width. */
  actions: ReactNode
}

/** All that is known of one record. */
export function DetailSheet({ title, text, children, actions }: DetailSheetProps) {
  return (
    <>
      <SheetTitle title={title} />
      <div className={styles.sheet}>
        {text && <p>{text}</p>}
        <div className={styles.details}>{children}</div>
        <div className={styles.actions}>{actions}</div>
      </div>
    </>
  )
}
