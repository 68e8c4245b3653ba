import { pageStackProvider } from '@/ui/pages'
import { useNotifier } from '@/ui/state'
import type { StatusChip } from './status-chips'
import styles from './today.module.css'

export function StatusLine({ chips }: { chips: readonly StatusChip[] }) {
  const stack = useNotifier(pageStackProvider)
  return (
    <ul className={styles.chips} aria-label="Status hari ini">
      {chips.map(({ label, tone, location }) => (
        <li key={label}>
          {location ? (
            <button
              type="button"
              className={styles.chip}
              data-tone={tone}
              onClick={() => void stack.push(location)}
            >
              {label}
            </button>
          ) : (
            <span className={styles.chip} data-tone={tone}>
              {label}
            </span>
          )}
        </li>
      ))}
    </ul>
  )
}
