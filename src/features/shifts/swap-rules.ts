import { formatLongDateId, parseClockMinutes, parseYmdDate } from '@/core/time'
import type { DatedShift, SwapOption, UpcomingSchedule } from './records'

/** The least rest between two shifts of one guard, in hours. */
const LEAST_REST = 8

/** Why a colleague's schedule cannot be asked for. */
export interface SwapConflict {
  /** Stands behind the schedule where it is chosen. */
  readonly tag: string
  readonly message: string
  readonly isPending?: boolean
}

export interface SwapLists {
  readonly upcomingSchedules: readonly UpcomingSchedule[]
  /** Also used to find clashes with the colleagues' other shifts. */
  readonly swapOptions: readonly SwapOption[]
}

export interface SwapWish {
  /** The guard's schedule that is given away. */
  readonly own: UpcomingSchedule | undefined
  readonly option: SwapOption | undefined
  readonly reason: string
}

/** Equal times mean a whole day. Null when the date or a time cannot be read: then the school decides. */
export function swapShiftWindow({ date, startTime, endTime }: DatedShift) {
  const day = parseYmdDate(date)
  const from = parseClockMinutes(startTime)
  const to = parseClockMinutes(endTime)
  if (!day || from === null || to === null) return null
  return { start: day.plusMinutes(from), end: day.plusDays(to > from ? 0 : 1).plusMinutes(to) }
}

/** Why one guard cannot have both shifts: they overlap, or leave too little `rest`, in hours. Null if they fit. */
export function compareShiftWindows(one: DatedShift, other: DatedShift): 'OVERLAP' | { rest: string } | null {
  const a = swapShiftWindow(one)
  const b = swapShiftWindow(other)
  if (!a || !b) return null
  if (a.start < b.end && a.end > b.start) return 'OVERLAP'
  const minutes = b.start < a.end ? a.start.minutesSince(b.end) : b.start.minutesSince(a.end)
  return minutes >= LEAST_REST * 60 ? null : { rest: (minutes / 60).toFixed(1) }
}

/** The first reason against asking for `option`. `own` is the shift that is given away for it, once chosen. */
export function checkSwapConflict(
  option: SwapOption,
  own: UpcomingSchedule | undefined,
  { upcomingSchedules, swapOptions }: SwapLists,
): SwapConflict | null {
  if (option.isPending) {
    const message = 'Jadwal rekan ini sedang dalam proses pengajuan tukar shift lain.'
    return { tag: '[SEDANG DIAJUKAN]', message, isPending: true }
  }

  for (const each of upcomingSchedules) {
    const clash = each.id === own?.id ? null : compareShiftWindows(option, each)
    if (clash === 'OVERLAP') {
      const message = `Jadwal rekan ini bentrok langsung dengan jadwal shift Anda pada ${dayAndName(each)}.`
      return { tag: '[BENTROK]', message }
    }
    if (clash) {
      const message = `Jadwal rekan ini menyebabkan shift estafet tanpa jeda istirahat cukup (istirahat hanya ${clash.rest} jam, minimal ${LEAST_REST} jam) dengan shift Anda pada ${dayAndName(each)}.`
      return { tag: `[ESTAFET - ${clash.rest} JAM]`, message }
    }
  }

  if (!own) return null
  if (own.isPending) {
    const message = 'Jadwal Anda yang dipilih sedang dalam proses pengajuan tukar lain.'
    return { tag: '[JADWAL TERKUNCI]', message }
  }

  for (const each of swapOptions) {
    const isOther = each.userId === option.userId && each.scheduleId !== option.scheduleId
    const clash = isOther ? compareShiftWindows(own, each) : null
    if (clash === 'OVERLAP') {
      const message = `Jadwal Anda bentrok langsung dengan jadwal rekan pada ${dayAndName(each)}.`
      return { tag: '[BENTROK REKAN]', message }
    }
    if (clash) {
      const message = `Jadwal Anda menyebabkan shift estafet tanpa jeda cukup (hanya ${clash.rest} jam, minimal ${LEAST_REST} jam) bagi rekan pada ${dayAndName(each)}.`
      return { tag: '[ESTAFET REKAN]', message }
    }
  }
  return null
}

/** Why the form cannot be sent as it stands. */
export function swapRefusal({ own, option, reason }: SwapWish, lists: SwapLists): string | null {
  if (!own || !option || !reason.trim()) return 'Lengkapi formulir pertukaran shift.'
  if (own.isPending) return 'Jadwal Anda sedang dalam proses pengajuan tukar lain.'
  return checkSwapConflict(option, own, lists)?.message ?? null
}

/** "Shift Malam (22:00 - 06:00) · Selasa, 05 Mar 2024" */
export const scheduleLabel = (shift: DatedShift) =>
  `${shift.shiftName} (${shift.startTime} - ${shift.endTime}) · ${formatLongDateId(shift.date)}`

const dayAndName = ({ date, shiftName }: DatedShift) => `${formatLongDateId(date)} (${shiftName})`
