import ChevronIcon from '@mui/icons-material/ChevronRight'
import { memo } from 'react'
import type { SantriModel } from '@/core/database'
import { ColorTag } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import styles from './directory.module.css'
import { statusColor } from './helpers'
import { openStudentDetail } from './StudentDetailSheet'
import { StudentPhoto } from './StudentPhoto'

export const StudentRow = memo(function StudentRow({ student }: { student: SantriModel }) {
  const { nama, noInduk, kamar, kelas, status, rfidUid } = student
  const container = useContainer()
  const facts = [`NIS: ${noInduk}`, kamar, kelas].filter(Boolean).join('  •  ')
  return (
    <li className={styles.row}>
      <StudentPhoto student={student} size={40} />
      <button type="button" className={styles.open} onClick={() => openStudentDetail(container, student)}>
        <span className={styles.words}>
          <span className={styles.name}>
            <b>{nama}</b>
            <ColorTag label={status.toUpperCase()} color={statusColor(status)} />
          </span>
          <span className={styles.facts}>
            <span>{facts}</span>
            {rfidUid && <ColorTag label="RFID" color="var(--brand)" />}
          </span>
        </span>
        <ChevronIcon />
      </button>
    </li>
  )
})
