import ForwardIcon from '@mui/icons-material/ArrowForward'
import LockIcon from '@mui/icons-material/LockOutlined'
import LoginIcon from '@mui/icons-material/Login'
import LogoutIcon from '@mui/icons-material/Logout'
import Button from '@mui/material/Button'
import type { AttendanceModel, ScheduleModel } from '@/core/database'
import { formatWib } from '@/core/time'
import { IconTile } from '@/ui/pieces'
import styles from './sheets.module.css'

interface ShiftPickerSheetProps {
  schedules: readonly ScheduleModel[]
  /** By the schedule's `serverId`. */
  attendances: ReadonlyMap<string, AttendanceModel>
  isCheckIn: boolean
  /** Shown to a guard who can choose none of them. */
  hint: string
  close: (schedule?: ScheduleModel) => void
}

/** Lets a guard with several shifts say which one the code is for. */
export function ShiftPickerSheet(props: ShiftPickerSheetProps) {
  const { schedules, attendances, isCheckIn, hint, close } = props
  const choices = schedules.map(schedule => ({
    schedule,
    ...shiftChoice(attendances.get(schedule.serverId), isCheckIn),
  }))
  return (
    <div className={styles.sheet}>
      <header className={styles.header}>
        <IconTile>{isCheckIn ? <LoginIcon /> : <LogoutIcon />}</IconTile>
        <div>
          <h2>Pilih Shift Dinas ({isCheckIn ? 'Absen Masuk' : 'Absen Pulang'})</h2>
          <p>Pilih shift dinas yang ingin Anda absen sekarang:</p>
        </div>
      </header>
      <ul className={styles.shifts}>
        {choices.map(({ schedule, label, isOpen }) => (
          <li key={schedule.serverId}>
            <button type="button" disabled={!isOpen} onClick={() => close(schedule)}>
              <span>
                <b>{schedule.shiftName}</b>
                <span>
                  Tgl {schedule.date} • Jam: {schedule.startTime} – {schedule.endTime} WIB
                </span>
                <small>{label}</small>
              </span>
              {isOpen ? <ForwardIcon /> : <LockIcon />}
            </button>
          </li>
        ))}
      </ul>
      {hint && !choices.some(({ isOpen }) => isOpen) && <p className={styles.offer}>{hint}</p>}
      <Button fullWidth variant="outlined" onClick={() => close()}>
        Batal
      </Button>
    </div>
  )
}

type Times = Pick<AttendanceModel, 'checkInTime' | 'checkOutTime'>

function shiftChoice(attendance: Times | undefined, isCheckIn: boolean) {
  const { checkInTime, checkOutTime } = attendance ?? {}
  if (!checkInTime) return { label: 'Belum Absen Masuk', isOpen: isCheckIn }
  if (checkOutTime) {
    const left = formatWib(checkOutTime, 'HH:mm WIB')
    return { label: isCheckIn ? `Selesai Dinas (Pulang ${left})` : `Sudah Pulang (${left})`, isOpen: false }
  }
  const came = formatWib(checkInTime, 'HH:mm WIB')
  return { label: `${isCheckIn ? 'Sedang Berjalan' : 'Dinas Aktif'} (Masuk ${came})`, isOpen: true }
}
