import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import styles from './schedule.module.css'

interface EmptyScheduleProps {
  isLoading: boolean
  isManager: boolean
  /** There are activities, but the filters show none of them. */
  isFiltered: boolean
  onSync: () => void
  onReset: () => void
}

export function EmptySchedule({ isLoading, isManager, isFiltered, onSync, onReset }: EmptyScheduleProps) {
  if (isLoading) {
    return (
      <div className={styles.empty}>
        <CircularProgress aria-label="Memuat jadwal" />
      </div>
    )
  }
  const nothing = isManager ? 'Belum ada jadwal kegiatan tersimpan.' : 'Tidak ada jadwal kegiatan hari ini.'
  return (
    <div className={styles.empty}>
      <CalendarIcon />
      <p>{isFiltered ? 'Tidak ada jadwal yang sesuai filter.' : nothing}</p>
      {isFiltered ? (
        <Button variant="outlined" onClick={onReset}>
          Reset Filter
        </Button>
      ) : (
        <Button variant="outlined" startIcon={<RefreshIcon />} onClick={onSync}>
          Sinkronkan Jadwal
        </Button>
      )}
    </div>
  )
}
