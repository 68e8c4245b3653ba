import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import ResetIcon from '@mui/icons-material/FilterAltOffOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import { ListMessage, LoadingRows } from '@/ui/lists'

interface EmptyScheduleProps {
  isLoading: boolean
  isManager: boolean
  /** There are activities, but the filters show none of them. */
  isFiltered: boolean
  onSync: () => void
  onReset: () => void
}

export function EmptySchedule({ isLoading, isManager, isFiltered, onSync, onReset }: EmptyScheduleProps) {
  if (isLoading) return <LoadingRows />
  if (isFiltered) {
    return (
      <ListMessage
        icon={<CalendarIcon />}
        title="Tidak ada jadwal yang sesuai filter."
        action={{ label: 'Reset Filter', icon: <ResetIcon />, run: onReset }}
      />
    )
  }
  return (
    <ListMessage
      icon={<CalendarIcon />}
      title={isManager ? 'Belum ada jadwal kegiatan tersimpan.' : 'Tidak ada jadwal kegiatan hari ini.'}
      action={{ label: 'Sinkronkan Jadwal', icon: <RefreshIcon />, run: onSync }}
    />
  )
}
