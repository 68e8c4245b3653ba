import CheckIcon from '@mui/icons-material/Check'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { type Close, SheetTitle } from '../overlays'
import { tintOf } from '../pieces'
import styles from './choice-sheet.module.css'

export interface Choice<T> {
  value: T
  label: string
  detail?: string
  /** Stands beside the label. */
  tag?: ReactNode
  icon?: ReactNode
  /** Sets it apart from the others. */
  color?: string
}

interface ChoiceSheetProps<T> {
  title: string
  choices: readonly Choice<T>[]
  current: T
  close: Close<T>
  /** Takes the choice back. */
  reset?: { label: string; value: T }
  /** Says why there is little to choose from. */
  note?: string | false
  /** Beside the title. */
  actions?: ReactNode
}

/** A few choices. A tap chooses one and closes the sheet. */
export function ChoiceSheet<T>({
  title,
  choices,
  current,
  close,
  reset,
  note,
  actions,
}: ChoiceSheetProps<T>) {
  return (
    <>
      <SheetTitle title={title}>
        {reset && (
          <Button size="small" onClick={() => close(reset.value)}>
            {reset.label}
          </Button>
        )}
        {actions}
      </SheetTitle>
      <ul className={styles.choices}>
        {choices.map(({ value, label, detail, icon, color, tag }) => (
          <li key={String(value)} style={color ? tintOf(color) : undefined} data-tinted={color !== undefined}>
            <button
              ref={value === current ? bringIntoView : undefined}
              type="button"
              aria-pressed={value === current}
              onClick={() => close(value)}
            >
              {icon}
              <span className={styles.words}>
                {label}
                {detail && <small>{detail}</small>}
              </span>
              {tag}
              {value === current && <CheckIcon className={styles.check} />}
            </button>
          </li>
        ))}
        {note && <li className={styles.note}>{note}</li>}
      </ul>
    </>
  )
}

/** Scrolls only the list. While the sheet slides up, `scrollIntoView` would scroll what lies around it, too. */
function bringIntoView(choice: HTMLElement | null) {
  const list = choice?.closest('ul')
  if (!choice || !list) return
  const [place, room] = [choice.getBoundingClientRect(), list.getBoundingClientRect()]
  list.scrollTop += place.top - room.top - (room.height - place.height) / 2
}
