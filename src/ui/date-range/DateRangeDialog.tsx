import { useState } from 'react'
import { type DateRange, DayPicker } from 'react-day-picker'
import type { DayRange } from '@/core/time'
import { CalendarDialog, type CalendarRequest, calendarProps, dayLabel } from './CalendarDialog'
import { calendarDay, schoolDay } from './days'

export interface DateRangeRequest extends CalendarRequest {
  initial?: DayRange | null
}

interface DateRangeDialogProps extends DateRangeRequest {
  close: (range?: DayRange) => void
}

export function DateRangeDialog({ initial, close, ...request }: DateRangeDialogProps) {
  const [range, setRange] = useState<DateRange | undefined>(
    initial ? { from: calendarDay(initial.from), to: calendarDay(initial.to) } : undefined,
  )
  const from = range?.from && schoolDay(range.from)
  const to = range?.to && schoolDay(range.to)
  return (
    <CalendarDialog
      {...request}
      chosen={`${from ? dayLabel(from) : 'Tanggal awal'} – ${to ? dayLabel(to) : 'Tanggal akhir'}`}
      onConfirm={from && (() => close({ from, to: to ?? from }))}
      onCancel={() => close()}
    >
      {/* The first tap begins a new range: otherwise it would only move the nearer end. */}
      <DayPicker
        {...calendarProps(request, range?.from)}
        mode="range"
        required
        resetOnSelect
        selected={range}
        onSelect={setRange}
      />
    </CalendarDialog>
  )
}
