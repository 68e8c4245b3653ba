import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import { formatWib, type WibTime } from '@/core/time'
import { type DateRequest, pickDate } from '@/ui/date-range'
import { useContainer } from '@/ui/state'
import styles from './input.module.css'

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
    <button type="button" className={styles.date} onClick={pick}>
      <span>{label}</span>
      <b>
        {formatWib(value, 'dd MMM yyyy')}
        <CalendarIcon />
      </b>
    </button>
  )
}
