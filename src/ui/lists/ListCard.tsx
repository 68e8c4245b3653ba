import type { ReactNode, Ref } from 'react'
import { tintOf } from '../pieces'
import styles from './card.module.css'

interface CardListProps {
  /** `useSteadyRows`, where a button of a card acts at once. */
  ref?: Ref<HTMLUListElement>
  label?: string
  children: ReactNode
}

/** The cards of a list: one column on a phone, more on a tablet. */
export const CardList = ({ ref, label, children }: CardListProps) => (
  <ul ref={ref} className={styles.list} aria-label={label}>
    {children}
  </ul>
)

/** A `CardList` whose columns follow the width of the screen, for cards that tell much. */
export const ResponsiveCardGrid = ({ ref, label, children }: CardListProps) => (
  <ul ref={ref} className={styles.grid} aria-label={label}>
    {children}
  </ul>
)

interface ListCardProps {
  /** An `IconTile`, or a photo that may be a button of its own. */
  lead?: ReactNode
  title: ReactNode
  text?: ReactNode
  /** A mark, an amount or a tag at the end of the first line. */
  trailing?: ReactNode
  /** Buttons at the end of the card. */
  actions?: ReactNode
  /** Chips, notes and buttons below. */
  children?: ReactNode
  accentColor?: string
  /** Draws an outline in the accent colour, for a record that is still under way. */
  isOutlined?: boolean
  /** Makes the card a button that opens the record. */
  onOpen?: () => void
  /** For a card that is chosen rather than opened. */
  isPressed?: boolean
  disabled?: boolean
}

/** One record of a list. */
export function ListCard(props: ListCardProps) {
  const { lead, title, text, trailing, actions, children, accentColor, isOutlined } = props
  const { onOpen, isPressed, disabled } = props
  const head = (
    <>
      <span className={styles.words}>
        <b>{title}</b>
        {text && <span>{text}</span>}
      </span>
      {trailing && <span className={styles.trailing}>{trailing}</span>}
    </>
  )
  return (
    <li className={styles.card} data-outlined={isOutlined || undefined} style={tintOf(accentColor)}>
      <div className={styles.row}>
        {lead}
        {onOpen ? (
          <button
            type="button"
            className={styles.head}
            aria-pressed={isPressed}
            disabled={disabled}
            onClick={onOpen}
          >
            {head}
          </button>
        ) : (
          <div className={styles.head}>{head}</div>
        )}
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
      {children && <div className={styles.more}>{children}</div>}
    </li>
  )
}
