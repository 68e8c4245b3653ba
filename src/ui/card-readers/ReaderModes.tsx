import CheckIcon from '@mui/icons-material/CheckCircle'
import type { ReactNode } from 'react'
import styles from './card-readers.module.css'

interface ReaderModesProps<M extends string> {
  modes: readonly { mode: M; label: string; detail?: string; icon: ReactNode }[]
  chosen: M
  onChoose: (mode: M) => void
}

/** The ways in which a desk can read, side by side. */
export function ReaderModes<M extends string>({ modes, chosen, onChoose }: ReaderModesProps<M>) {
  return (
    <fieldset className={styles.modes} aria-label="Cara memindai">
      {modes.map(({ mode, label, detail, icon }) => (
        <button key={mode} type="button" aria-pressed={mode === chosen} onClick={() => onChoose(mode)}>
          {icon}
          <span>
            <strong>{label}</strong> {detail && <small>{detail}</small>}
          </span>
          {mode === chosen && <CheckIcon className={styles.check} />}
        </button>
      ))}
    </fieldset>
  )
}
