import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import { formatWib, type WibTime } from '@/core/time'
import { type DateRequest, pickDate } from '@/ui/date-range'
import { PickedEntry } from '@/ui/entries'
import { useContainer } from '@/ui/state'

interface DateFieldProps extends Pick<DateRequest, 'first' | 'last' | 'title' | 'accent'> {
  label: string
  value: WibTime
  onChange: (day: WibTime) => void
}

export function DateField({ label, value, onChange, ...request }: DateFieldProps) {
  const container = useContainer()
  const pick = async () => {
    const day = await pickDate(container, { ...request, initial: value })
    if (day) onChange(day)
  }
  return (
    <PickedEntry
      label={label}
      value={formatWib(value, 'dd MMM yyyy')}
      icon={<CalendarIcon />}
      onPick={() => void pick()}
    />
  )
}
