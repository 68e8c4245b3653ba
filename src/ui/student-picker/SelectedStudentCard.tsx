/*
 * Shows the student the owner has already chosen, with photo, status, number, room and class. It
 * keeps no state: its one button calls onClear, and the owner then decides what is drawn instead.
 */
import type { SantriModel } from '@/core/database'
import { firstLetter, StudentAvatar } from '../photos'
import { tintOf } from '../pieces'
import styles from './student-picker.module.css'
import { studentStatusColor } from './student-status'

interface SelectedStudentCardProps {
  student: SantriModel
  onClear: () => void
}

export function SelectedStudentCard({ student, onClear }: SelectedStudentCardProps) {
  // The status is used as a string without a check, so it must not be null. Its letter case is
  // free: the colour is looked up in lower case, and the label is drawn in upper case.
  const { nama, noInduk, kamar, kelas, status } = student
  return (
    <div className={styles.selected}>
      <StudentAvatar photo={student.fotoUrl} initial={firstLetter(nama)} size={44} />
      <div className={styles.who}>
        <div className={styles.nameRow}>
          <strong>{nama}</strong>
          <span className={styles.status} style={tintOf(studentStatusColor(status))}>
            {status.toUpperCase()}
          </span>
        </div>
        <span className={styles.number}>NIS: {noInduk}</span>
        <span className={styles.place}>{`${kamar}  ·  ${kelas}`}</span>
      </div>
      <button type="button" className={styles.change} aria-label={`Ganti santri ${nama}`} onClick={onClear}>
        Ganti
      </button>
    </div>
  )
}
