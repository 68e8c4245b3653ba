import 'react-day-picker/style.css'
import type { Container } from '@/core/state'
import { overlaysProvider } from '../overlays'
import { DateRangeDialog, type DateRangeRequest, type DayRange } from './DateRangeDialog'

export type { DateRangeRequest, DayRange }

/** A range of whole days, or none when the dialog was left without one. */
export function pickDateRange(
  container: Container,
  request: DateRangeRequest,
): Promise<DayRange | undefined> {
  return container
    .get(overlaysProvider.notifier)
    .dialog<DayRange>(close => <DateRangeDialog {...request} close={close} />, {
      label: request.title ?? 'Pilih Rentang Tanggal',
      width: 380,
    })
}
