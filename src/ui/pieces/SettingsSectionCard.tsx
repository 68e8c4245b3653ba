import { type ReactNode, useId } from 'react'
import styles from './pieces.module.css'

export function SettingsSectionCard({ title, children }: { title: string; children: ReactNode }) {
  const heading = useId()
  return (
    <section className={styles.settings} aria-labelledby={heading}>
      <h2 id={heading}>{title}</h2>
      {children}
    </section>
  )
}
