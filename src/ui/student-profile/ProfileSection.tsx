/*
 * Provides the frame of a titled profile section and the row used for entries in its histories. A
 * section tints itself and shows a fallback text when it has no children.
 */
import { Children, type ReactNode } from 'react'
import { IconTile, tintOf } from '../pieces'
import styles from './student-profile.module.css'

interface ProfileSectionProps {
  title: string
  icon: ReactNode
  /** The brand's when not given. */
  color?: string
  /** Said when there are no rows. */
  empty?: string
  children: ReactNode
}

/**
 * An empty array counts as no children and brings up the fallback. A child of false or null within
 * a list still counts, so filter such entries out beforehand.
 */
export function ProfileSection({ title, icon, color, empty, children }: ProfileSectionProps) {
  return (
    <section className={styles.section} style={tintOf(color)} aria-label={title}>
      <h3>
        <IconTile size={32}>{icon}</IconTile>
        {title}
      </h3>
      {Children.count(children) > 0 ? children : <p className={styles.none}>{empty}</p>}
    </section>
  )
}

interface HistoryRowProps {
  title: string | null
  /**
   * Joined in the given order. A null keeps its place as a dash: a date and a null give the date,
   * a dot and "-".
   */
  facts: readonly (string | null)[]
  mark: string
  color: string
}

/** Something that the student has done. */
export const HistoryRow = ({ title, facts, mark, color }: HistoryRowProps) => (
  <div className={styles.row}>
    <p>
      <b>{title ?? '-'}</b>
      {facts.map(fact => fact ?? '-').join(' · ')}
    </p>
    <span className={styles.mark} style={tintOf(color)}>
      {mark}
    </span>
  </div>
)
