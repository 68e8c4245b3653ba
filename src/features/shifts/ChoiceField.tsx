import ArrowIcon from '@mui/icons-material/ArrowDropDown'
import { useId } from 'react'
import { type Choice, ChoiceSheet } from '@/ui/choice-sheet'
import { overlaysProvider } from '@/ui/overlays'
import { tintOf } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import styles from './shifts.module.css'

interface ChoiceFieldProps {
  label: string
  /** Shown until something is chosen. */
  hint: string
  chosen: Choice<string> | undefined
  /** Called when the sheet opens. */
  choices: () => readonly Choice<string>[]
  disabled?: boolean
  /** Marks a choice that is not allowed. */
  accent?: string
  onChoose: (value: string) => void
}

/** Used instead of the browser's own list, where long lines do not wrap. */
export function ChoiceField(props: ChoiceFieldProps) {
  const { label, hint, chosen, choices, disabled, accent, onChoose } = props
  const id = useId()
  const container = useContainer()
  const choose = async () => {
    const offered = choices()
    const title = hint.replace('...', '')
    const value = await container
      .get(overlaysProvider.notifier)
      .sheet<string>(
        close => (
          <ChoiceSheet
            title={title}
            choices={offered}
            current={chosen?.value ?? ''}
            close={close}
            note={offered.length === 0 && 'Belum ada yang dapat dipilih.'}
          />
        ),
        { label: title },
      )
    if (value !== undefined) onChoose(value)
  }
  return (
    <div className={styles.field} style={accent ? tintOf(accent) : undefined}>
      <span id={`${id}label`}>{label}</span>
      <button
        type="button"
        aria-labelledby={`${id}label ${id}chosen`}
        aria-haspopup="dialog"
        data-marked={accent !== undefined}
        disabled={disabled}
        onClick={choose}
      >
        <span id={`${id}chosen`} data-hint={chosen === undefined}>
          {chosen?.label ?? hint}
        </span>
        <ArrowIcon />
      </button>
    </div>
  )
}
