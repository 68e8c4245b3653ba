/*
 * Asks whether the tapped student is the right one, showing a large photo and the facts that tell
 * namesakes apart. StudentPickerSheet only draws and reports which button was pressed.
 * showConfirmStudentSheet opens it through the overlays notifier and turns the buttons into the
 * value of a promise, so a caller can simply await the answer.
 */
import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import DotIcon from '@mui/icons-material/Circle'
import BedIcon from '@mui/icons-material/KingBedOutlined'
import PlaceIcon from '@mui/icons-material/PlaceOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import Button from '@mui/material/Button'
import type { SantriModel } from '@/core/database'
import type { Container } from '@/core/state'
import { overlaysProvider } from '../overlays'
import { firstLetter, StudentAvatar } from '../photos'
import { InfoChip } from '../pieces'
import styles from './sheet.module.css'
import { studentStatusColor } from './student-status'

interface StudentPickerSheetProps {
  student: SantriModel
  /**
   * A caller that does not return to a search can name the way back differently.
   */
  cancelLabel?: string
  onConfirm: () => void
  onCancel: () => void
}

export function StudentPickerSheet(props: StudentPickerSheetProps) {
  // The default also applies when showConfirmStudentSheet passes on an undefined label, so its
  // callers may leave it out.
  const { student, cancelLabel = 'Batal, Cari Lagi', onConfirm, onCancel } = props
  // An empty or absent address drops its whole line, icon included, whereas the four chips are
  // always drawn.
  const { nama, noInduk, kamar, kelas, status, alamat } = student
  return (
    <div className={styles.sheet}>
      <p className={styles.heading}>Konfirmasi Santri</p>
      <StudentAvatar photo={student.fotoUrl} initial={firstLetter(nama)} size={88} />
      <h2>{nama}</h2>
      <div className={styles.facts}>
        <InfoChip icon={<BadgeIcon />} label={noInduk} color="var(--brand)" />
        <InfoChip icon={<BedIcon />} label={kamar} color="#765A1B" />
        <InfoChip icon={<SchoolIcon />} label={kelas} color="#0D47A1" />
        <InfoChip
          icon={<DotIcon />}
          label={status.toUpperCase()}
          color={studentStatusColor(status, '#BA1A1A')}
        />
      </div>
      {alamat && (
        <p className={styles.address}>
          <PlaceIcon />
          <span>{alamat}</span>
        </p>
      )}
      <Button variant="contained" fullWidth startIcon={<CheckIcon />} onClick={onConfirm}>
        Pilih Santri Ini
      </Button>
      <Button variant="outlined" fullWidth onClick={onCancel}>
        {cancelLabel}
      </Button>
    </div>
  )
}

/** True or false as it was answered; none when the sheet was closed any other way. */
export function showConfirmStudentSheet(
  container: Container,
  student: SantriModel,
  cancelLabel?: string,
): Promise<boolean | undefined> {
  // Closing with true or false settles the promise with that value. A caller that tests for a
  // falsy answer, as the picker does, treats a dismissed sheet like a refusal. One that needs to
  // tell them apart must compare with false.
  return container
    .get(overlaysProvider.notifier)
    .sheet<boolean>(
      close => (
        <StudentPickerSheet
          student={student}
          cancelLabel={cancelLabel}
          onConfirm={() => close(true)}
          onCancel={() => close(false)}
        />
      ),
      { label: 'Konfirmasi Santri', width: 480 },
    )
}
