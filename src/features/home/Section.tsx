import ArrowForwardIcon from '@mui/icons-material/ArrowForward'
import Button from '@mui/material/Button'
import { type ReactNode, useId } from 'react'
import styles from './section.module.css'

interface SectionProps {
  title: string
  /** Opens the whole list; without it there is no link. */
  onSeeAll?: () => void
  children: ReactNode
}

export function Section({ title, onSeeAll, children }: SectionProps) {
  const heading = useId()
  return (
    <section className={styles.section} aria-labelledby={heading}>
      <div className={styles.heading}>
        <h2 id={heading}>{title}</h2>
        {onSeeAll && (
          <Button size="small" endIcon={<ArrowForwardIcon />} onClick={onSeeAll}>
            Lihat Semua
          </Button>
        )}
      </div>
      {children}
    </section>
  )
}

export function EmptySection({ children }: { children: ReactNode }) {
  return <p className={styles.empty}>{children}</p>
}
