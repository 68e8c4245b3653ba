import ArrowDropDownIcon from '@mui/icons-material/ArrowDropDown'
import styles from './sheet.module.css'

interface Choice {
  label: string
  isChosen: boolean
  choose: () => void
}

/** `solid` fills the chosen one with the colour instead of tinting it. */
export function ChoiceChips({ options, solid = false }: { options: readonly Choice[]; solid?: boolean }) {
  return (
    <div className={solid ? styles.solidChoices : styles.tintedChoices}>
      {options.map(({ label, isChosen, choose }) => (
        <button key={label} type="button" aria-pressed={isChosen} onClick={choose}>
          {label}
        </button>
      ))}
    </div>
  )
}

interface ValueProps {
  title: string
  options: readonly string[]
  /** The empty text when nothing is chosen. */
  value: string
  onChange: (value: string) => void
}

/** A second tap on the chosen one takes the choice back. */
export function ValueChips({ title, options, value, onChange }: ValueProps) {
  if (options.length === 0) return null
  const none = { label: 'Semua', isChosen: !value, choose: () => onChange('') }
  const chips = options.map(label => {
    const isChosen = label === value
    return { label, isChosen, choose: () => onChange(isChosen ? '' : label) }
  })
  return (
    <section aria-label={title}>
      <h3 className={styles.title}>{title}</h3>
      <ChoiceChips options={[none, ...chips]} />
    </section>
  )
}

/** The entry that takes a choice back. The placeholder cannot do so, because it is hidden. */
const NONE = '\n'

interface ChoiceListProps extends ValueProps {
  placeholder: string
  none: string
}

/** The phone's own list, which also scrolls well with a hundred rooms. */
export function ChoiceList({ title, placeholder, none, options, value, onChange }: ChoiceListProps) {
  if (options.length === 0) return null
  return (
    <label>
      <span className={styles.title}>{title}</span>
      <span className={styles.listBox}>
        <select
          className={styles.list}
          data-chosen={value !== ''}
          value={value}
          onChange={event => onChange(event.target.value === NONE ? '' : event.target.value)}
        >
          <option value="" hidden>
            {placeholder}
          </option>
          <option value={NONE}>{none}</option>
          {options.map(option => (
            <option key={option}>{option}</option>
          ))}
        </select>
        <ArrowDropDownIcon className={styles.arrow} />
      </span>
    </label>
  )
}
