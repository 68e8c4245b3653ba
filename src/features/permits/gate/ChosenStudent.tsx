import FaceIcon from '@mui/icons-material/FaceRetouchingNatural'
import VerifiedIcon from '@mui/icons-material/VerifiedUserOutlined'
import Button from '@mui/material/Button'
import type { SantriModel } from '@/core/database'
import { IconTile } from '@/ui/pieces'
import styles from './gate.module.css'

interface ChosenStudentProps {
  student: SantriModel | null
  onPick: () => void
}

export function ChosenStudent({ student, onPick }: ChosenStudentProps) {
  return (
    <div className={styles.student} data-chosen={student !== null}>
      <IconTile>{student ? <VerifiedIcon /> : <FaceIcon />}</IconTile>
      {student ? (
        <p>
          <b>{student.nama}</b>
          NIS: {student.noInduk} · Kamar: {student.kamar}
        </p>
      ) : (
        <p>Pindai wajah santri terlebih dahulu.</p>
      )}
      <Button size="small" variant={student ? 'outlined' : 'contained'} onClick={onPick}>
        {student ? 'Pindai Ulang' : 'Buka Kamera Face ID'}
      </Button>
    </div>
  )
}
