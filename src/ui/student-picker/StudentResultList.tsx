/*
 * Draws the found students as buttons, a dozen at first and more as the list is scrolled towards
 * its end. The number of rows drawn is kept together with the array it belongs to, so a new result
 * starts again from the first dozen.
 */
import ChevronRightIcon from '@mui/icons-material/ChevronRight'
import { type UIEvent, useState } from 'react'
import type { SantriModel } from '@/core/database'
import { firstLetter, StudentAvatar } from '../photos'
import { HighlightedText } from '../pieces'
import styles from './student-picker.module.css'

/** Each further row may download a photo, so they come as the list is scrolled. */
const ROWS = 12

interface StudentResultListProps {
  /**
   * Compared by identity: pass the same array while the result is unchanged, or the list shrinks
   * back to its first rows.
   */
  students: readonly SantriModel[]
  query: string
  onTap: (student: SantriModel) => void
}

export function StudentResultList({ students, query, onTap }: StudentResultListProps) {
  const [built, setBuilt] = useState({ students, rows: ROWS })
  // Setting state while rendering makes React start over at once, before the old row count is
  // applied to the new students on the display. The comparison ends the loop, since the next pass
  // finds the same array.
  if (built.students !== students) setBuilt({ students, rows: ROWS })
  const growNearEnd = ({ currentTarget: list }: UIEvent<HTMLElement>) => {
    // True once less than one further view lies below. With a view of 400 and a content height of
    // 900, it turns true above a scrollTop of 100.
    const isNearEnd = list.scrollTop + 2 * list.clientHeight > list.scrollHeight
    // For 30 students the count goes 12, 24, 36 and then stops; slice copes with the excess.
    if (isNearEnd && built.rows < students.length) setBuilt({ students, rows: built.rows + ROWS })
  }
  return (
    <ul className={styles.results} aria-label={`${students.length} santri ditemukan`} onScroll={growNearEnd}>
      {students.slice(0, built.rows).map(student => (
        <li key={student.serverId}>
          <button type="button" onClick={() => onTap(student)}>
            <StudentAvatar photo={student.fotoUrl} initial={firstLetter(student.nama)} size={40} />
            <span className={styles.who}>
              <HighlightedText
                text={student.nama}
                query={query}
                style={nameStyle}
                highlightStyle={nameMatch}
              />
              <span className={styles.where}>
                <HighlightedText text={student.noInduk} query={query} highlightStyle={numberMatch} />
                <span>{`  ·  ${student.kamar}  ·  ${student.kelas}`}</span>
              </span>
            </span>
            <ChevronRightIcon />
          </button>
        </li>
      ))}
    </ul>
  )
}

const nameStyle = { fontSize: 13, fontWeight: 700 }
const nameMatch = {
  fontWeight: 800,
  color: 'var(--brand)',
  background: 'color-mix(in srgb, var(--brand) 10%, transparent)',
}
const numberMatch = { fontWeight: 700, color: 'var(--brand)' }
