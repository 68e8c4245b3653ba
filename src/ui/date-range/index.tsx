import 'react-day-picker/style.css'
import type { Container } from '@/core/state'
import type { DayRange, WibTime } from '@/core/time'
import { overlaysProvider } from '../overlays'
import { DateDialog, type DateRequest } from './DateDialog'
import { DateRangeDialog, type DateRangeRequest } from './DateRangeDialog'

export type { DateRangeRequest, DateRequest, DayRange }

/** A range of whole days, or none when the dialog was left without one. */
export function pickDateRange(
  container: Container,
  { title = 'Pilih Rentang Tanggal', ...request }: DateRangeRequest,
): Promise<DayRange | undefined> {
  return container
    .get(overlaysProvider.notifier)
    .dialog<DayRange>(close => <DateRangeDialog {...request} title={title} close={close} />, {
      label: title,
      width: 380,
    })
}

/** One day, without its time, or none when the dialog was left without one. */
export function pickDate(
  container: Container,
  { title = 'Pilih Tanggal', ...request }: DateRequest,
): Promise<WibTime | undefined> {
  return container
    .get(overlaysProvider.notifier)
    .dialog<WibTime>(close => <DateDialog {...request} title={title} close={close} />, {
      label: title,
      width: 380,
    })
}
