import DeleteIcon from '@mui/icons-material/DeleteOutlined'
import FaceIcon from '@mui/icons-material/FaceRetouchingNaturalOutlined'
import Button from '@mui/material/Button'
import type { SantriModel } from '@/core/database'
import type { Container } from '@/core/state'
import { type Close, overlaysProvider } from '@/ui/overlays'
import { firstLetter } from '@/ui/photos'
import { faceAdministrationProvider } from './administration'
import styles from './enrolment.module.css'
import { openFaceSlotSheet } from './slots/open-slot-sheet'
import { faceSlotCount } from './students'

type Action = 'slots' | 'delete'

export async function openActionSheet(container: Container, student: SantriModel): Promise<void> {
  const action = await container
    .get(overlaysProvider.notifier)
    .sheet<Action>(close => <Actions student={student} close={close} />, { label: student.nama })
  if (action === 'slots') await openFaceSlotSheet(container, student)
  if (action === 'delete') {
    await container.get(faceAdministrationProvider.notifier).confirmAndDeleteFaceData(student)
  }
}

function Actions({ student, close }: { student: SantriModel; close: Close<Action> }) {
  const { nama, noInduk, kelas } = student
  return (
    <div className={styles.actions}>
      <header>
        <span className={styles.initial} aria-hidden>
          {firstLetter(nama.trim())}
        </span>
        <div>
          <h2>{nama}</h2>
          <p>{`NIS: ${noInduk}${kelas && ` • Kelas ${kelas}`}`}</p>
        </div>
      </header>
      <Button startIcon={<FaceIcon />} onClick={() => close('slots')}>
        Kelola / Perekaman Slot Wajah
      </Button>
      {faceSlotCount(student) > 0 && (
        <Button startIcon={<DeleteIcon />} color="error" onClick={() => close('delete')}>
          Hapus Data Wajah
        </Button>
      )}
    </div>
  )
}
