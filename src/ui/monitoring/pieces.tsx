import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { SheetTitle } from '../overlays'
import { ColorTag, tintOf } from '../pieces'
import styles from './monitoring.module.css'

/** The state of a record. `current` is something that is still under way, and no reason to worry. */
export type Tone = 'good' | 'current' | 'notice' | 'bad'

export const toneColours: Readonly<Record<Tone, string>> = {
  good: '#2E7D32',
  current: '#C2185B',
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

/** What a record is about, in its card. */
export const subjectLine = (icon: ReactNode, subject: string, tag?: ReactNode) => (
  <p className={styles.subject}>
    {icon}
    <span className={styles.subjectText}>{subject}</span>
    {tag}
  </p>
)

/** What a card or a sheet tells about a record, one line each. */
export const labelValueRow = (icon: ReactNode, label: string, value: string, tone?: Tone) => (
  <p className={styles.line} style={tone && tintOf(toneColours[tone])} data-toned={!!tone || undefined}>
    {icon}
    <span>
      <b>{label}: </b>
      <span>{value}</span>
    </span>
  </p>
)

/** What somebody added to a record, in its card. */
export const noteLine = (label: string, note: string) => (
  <p className={styles.note}>
    {label}: {note}
  </p>
)

interface Student {
  readonly name: string
  readonly nis: string
  readonly kelas: string
  readonly kamar: string
}

/** Whose record it is, at the head of a sheet. */
export const studentRows = ({ name, nis, kelas, kamar }: Student) => (
  <>
    {name && labelValueRow(<PersonIcon />, 'Nama Santri', name)}
    {nis && labelValueRow(<BadgeIcon />, 'NIS', nis)}
    {(kelas || kamar) && labelValueRow(<SchoolIcon />, 'Kelas / Kamar', `${kelas || '-'} / ${kamar || '-'}`)}
  </>
)

/** What tells one student from another, in one line: "NIS: 240001 • Kelas VII A • Al-Fatih 2". */
export function factsLine(...facts: (string | false)[]) {
  const known = facts.filter(Boolean)
  return (
    <span className={styles.facts}>
      {known.map((fact, index) => (
        <span key={index}>
          {fact}
          {index < known.length - 1 && '\u00a0•\u00a0'}
        </span>
      ))}
    </span>
  )
}

/** Shows nothing until the records are known. */
export const RecordCount = ({ count, unit = 'Data' }: { count?: number; unit?: string }) =>
  count !== undefined && (
    <span className={styles.count}>
      {count} {unit}
    </span>
  )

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
