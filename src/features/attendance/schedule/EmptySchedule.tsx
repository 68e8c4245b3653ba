import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined'
import ResetIcon from '@mui/icons-material/FilterAltOffOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import { ListMessage } from '@/ui/lists'

export function EmptySchedule({ isManager, onSync }: { isManager: boolean; onSync: () => void }) {
  return (
    <ListMessage
      icon={<CalendarIcon />}
      title={isManager ? 'Belum ada jadwal kegiatan tersimpan.' : 'Tidak ada jadwal kegiatan hari ini.'}
      action={{ label: 'Sinkronkan Jadwal', icon: <RefreshIcon />, run: onSync }}
    />
  )
}

/** There are activities, but the filters show none of them. */
export function FilteredOut({ onReset }: { onReset: () => void }) {
  return (
    <ListMessage
      icon={<CalendarIcon />}
      title="Tidak ada jadwal yang sesuai filter."
      action={{ label: 'Reset Filter', icon: <ResetIcon />, run: onReset }}
    />
  )
}
