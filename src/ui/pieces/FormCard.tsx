import { type ReactNode, useId } from 'react'
import styles from './form-card.module.css'
import { IconTile } from './IconTile'

interface FormCardProps {
  icon: ReactNode
  title: string
  text: string
  /** The entries and the button that saves them. */
  children: ReactNode
}

/** A form that stands on a page of its own. */
export function FormCard({ icon, title, text, children }: FormCardProps) {
  const heading = useId()
  return (
    <section className={styles.form} aria-labelledby={heading} data-messages-above>
      <header>
        <IconTile>{icon}</IconTile>
        <div>
          <h2 id={heading}>{title}</h2>
          <p>{text}</p>
        </div>
      </header>
      {children}
    </section>
  )
}
