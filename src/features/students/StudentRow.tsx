import ChevronIcon from '@mui/icons-material/ChevronRight'
import { memo } from 'react'
import type { SantriModel } from '@/core/database'
import { ListCard } from '@/ui/lists'
import { ColorTag } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { statusColor } from './helpers'
import { openStudentDetail } from './StudentDetailSheet'
import { StudentPhoto } from './StudentPhoto'

export const StudentRow = memo(function StudentRow({ student }: { student: SantriModel }) {
  const { nama, noInduk, kamar, kelas, status, rfidUid } = student
  const container = useContainer()
  return (
    <ListCard
      lead={<StudentPhoto student={student} size={40} />}
      title={
        <>
          {nama} <ColorTag label={status.toUpperCase()} color={statusColor(status)} />
        </>
      }
      text={
        <>
          {[`NIS: ${noInduk}`, kamar, kelas].filter(Boolean).join('  •  ')}{' '}
          {rfidUid && <ColorTag label="RFID" color="var(--brand)" />}
        </>
      }
      trailing={<ChevronIcon fontSize="small" color="action" />}
      onOpen={() => openStudentDetail(container, student)}
    />
  )
})
