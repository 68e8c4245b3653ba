import type { ReactNode } from 'react'
import { tintOf } from '../pieces'
import styles from './found-records.module.css'

interface FilterTile<K> {
  readonly key: K
  readonly label: string
  readonly value: ReactNode
  readonly color: string
  readonly icon?: ReactNode
}

interface FilterTilesProps<K> {
  tiles: readonly FilterTile<K>[]
  chosen: K | null
  /** Null when the chosen one was tapped again. */
  onChoose: (key: K | null) => void
  hint: string
}

/** Figures side by side, each of which narrows the list to what it counts. */
export function FilterTiles<K extends string>({ tiles, chosen, onChoose, hint }: FilterTilesProps<K>) {
  return (
    <>
      <div className={styles.tiles}>
        {tiles.map(({ key, label, value, color, icon }) => (
          <button
            key={key}
            type="button"
            style={tintOf(color)}
            aria-pressed={key === chosen}
            onClick={() => onChoose(key === chosen ? null : key)}
          >
            <span>
              {icon}
              {label}
            </span>
            <b>{value}</b>
          </button>
        ))}
      </div>
      <p className={styles.hint}>{hint}</p>
    </>
  )
}
