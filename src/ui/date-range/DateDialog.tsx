import { useState } from 'react'
import { DayPicker } from 'react-day-picker'
import type { WibTime } from '@/core/time'
import { CalendarDialog, type CalendarRequest, calendarProps, dayLabel } from './CalendarDialog'
import { calendarDay, schoolDay } from './days'

export interface DateRequest extends CalendarRequest {
  /** The day that is chosen already, unless it lies outside the first and the last one. */
  initial?: WibTime | null
}

interface DateDialogProps extends DateRequest {
  close: (day?: WibTime) => void
}

export function DateDialog({ initial, close, ...request }: DateDialogProps) {
  const { first, last } = request
  const [chosen, setChosen] = useState<Date | undefined>(() => {
    const isAllowed = initial && initial.daysSince(first) >= 0 && last.daysSince(initial) >= 0
    return isAllowed ? calendarDay(initial) : undefined
  })
  const day = chosen && schoolDay(chosen)
  return (
    <CalendarDialog
      {...request}
      chosen={day ? dayLabel(day) : 'Belum dipilih'}
      onConfirm={day && (() => close(day))}
      onCancel={() => close()}
    >
      <DayPicker
        {...calendarProps(request, chosen)}
        mode="single"
        required
        selected={chosen}
        onSelect={setChosen}
      />
    </CalendarDialog>
  )
}
