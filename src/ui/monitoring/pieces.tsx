import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { SheetTitle } from '../overlays'
import { ColorTag } from '../pieces'
import styles from './monitoring.module.css'

/** How a record stands. */
export type Tone = 'good' | 'notice' | 'bad'

export const toneColours: Readonly<Record<Tone, string>> = {
  good: '#2E7D32',
  notice: '#B45309',
  bad: '#C62828',
}

export interface RecordStatus {
  readonly label: string
  readonly tone: Tone
}

export const StatusTag = ({ label, tone }: RecordStatus) => (
  <ColorTag label={label} color={toneColours[tone]} />
)

/** What a card or a sheet tells about a record, one line each. */
export const labelValueRow = (icon: ReactNode, label: string, value: string) => (
  <p className={styles.line}>
    {icon}
    <span>
      <b>{label}: </b>
      {value}
    </span>
  </p>
)

/** What tells one student from another, in one line: "NIS: 240001 • Kelas VII A • Al-Fatih 2". */
export function factsLine(...facts: (string | false)[]) {
  const known = facts.filter(Boolean)
  return (
    <span className={styles.facts}>
      {known.map((fact, index) => (
        <span key={index}>
          {fact}
          {index < known.length - 1 && ' •\u00a0'}
        </span>
      ))}
    </span>
  )
}

/** Nothing is said before the records are known. */
export const RecordCount = ({ count }: { count?: number }) =>
  count !== undefined && <span className={styles.count}>{count} Data</span>

interface RecordSheetProps {
  title: string
  status: RecordStatus
  close: () => void
  /** Its `labelValueRow`s. */
  children: ReactNode
}

/** All that is known of one record. */
export function RecordSheet({ title, status, close, children }: RecordSheetProps) {
  return (
    <>
      <SheetTitle title={title}>
        <StatusTag {...status} />
      </SheetTitle>
      <div className={styles.sheet}>
        {children}
        <Button variant="contained" fullWidth className={styles.close} onClick={close}>
          Tutup
        </Button>
      </div>
    </>
  )
}
