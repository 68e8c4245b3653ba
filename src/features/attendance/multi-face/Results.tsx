import type { CSSProperties } from 'react'
import { usePart } from '@/ui/state'
import type { BatchResultEntry, RecentRecordedEntry } from './batch'
import { lookOf } from './looks'
import styles from './multi-face.module.css'
import type { MultiFaceDesk } from './multi-face-desk'

const tinted = (status: string) => ({ '--status': lookOf(status).colour }) as CSSProperties

export function ResultCards({ desk }: { desk: MultiFaceDesk }) {
  const results = usePart(desk.stateAtom, state => state.recentResults)
  return (
    <ul className={styles.results} aria-label="Hasil" aria-live="polite">
      {results.map(result => (
        <ResultCard key={result.key} result={result} />
      ))}
    </ul>
  )
}

function ResultCard({ result: { santri, status, similarity, problem } }: { result: BatchResultEntry }) {
  return (
    <li style={tinted(status)}>
      {lookOf(status).icon}
      <div>
        <b>{santri.nama}</b>
        <small className={problem ? undefined : styles.detail}>
          {problem ?? `NIS ${santri.noInduk} • ${santri.kamar}`}
        </small>
      </div>
      <span className={styles.status}>
        {status.toUpperCase()}
        {similarity > 0 && ` • ${Math.round(similarity)}%`}
      </span>
    </li>
  )
}

export function RecentChips({ desk }: { desk: MultiFaceDesk }) {
  const recent = usePart(desk.stateAtom, state => state.recentRecorded)
  if (recent.length === 0) return null
  return (
    <ul className={styles.recent} aria-label="Baru tercatat" data-sideways>
      {recent.map(entry => (
        <RecentChip key={entry.localId} entry={entry} />
      ))}
    </ul>
  )
}

function RecentChip({ entry: { santri, status } }: { entry: RecentRecordedEntry }) {
  return (
    <li style={tinted(status)}>
      {lookOf(status).icon}
      <div>
        <b>{santri.nama}</b>
        <small>Kamar: {santri.kamar || '-'}</small>
      </div>
      <span className={styles.status}>{status.toUpperCase()}</span>
    </li>
  )
}
