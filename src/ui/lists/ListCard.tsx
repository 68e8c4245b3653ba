import type { ReactNode } from 'react'
import { tintOf } from '../pieces'
import styles from './card.module.css'

/** The cards of a list: one column on a phone, more on a tablet. */
export function CardList({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <ul className={styles.list} aria-label={label}>
      {children}
    </ul>
  )
}

interface ListCardProps {
  /** An `IconTile` or a photo. */
  lead?: ReactNode
  title: ReactNode
  text?: ReactNode
  /** A mark, an amount or a tag at the end of the first line. */
  trailing?: ReactNode
  /** Chips, notes and buttons below. */
  children?: ReactNode
  accentColor?: string
  /** In the accent colour: what the record tells still goes on. */
  isOutlined?: boolean
  /** The head of the card then is a button that opens what it tells about. */
  onOpen?: () => void
}

/** One record of a list. */
export function ListCard(props: ListCardProps) {
  const { lead, title, text, trailing, children, accentColor, isOutlined, onOpen } = props
  const head = (
    <>
      {lead}
      <span className={styles.words}>
        <b>{title}</b>
        {text && <span>{text}</span>}
      </span>
      {trailing && <span className={styles.trailing}>{trailing}</span>}
    </>
  )
  return (
    <li className={styles.card} data-outlined={isOutlined || undefined} style={tintOf(accentColor)}>
      {onOpen ? (
        <button type="button" className={styles.head} onClick={onOpen}>
          {head}
        </button>
      ) : (
        <div className={styles.head}>{head}</div>
      )}
      {children && <div className={styles.more}>{children}</div>}
    </li>
  )
}
