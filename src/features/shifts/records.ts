import { asJsonMap, isJsonMap, type JsonMap, textOr, valueIn } from '@/core/json'
import { formatClock, formatDateText } from '@/core/time'

/** One shift on one day, in the school's own texts: "2024-03-05", "22:00". */
export interface DatedShift {
  readonly date: string
  readonly shiftName: string
  readonly startTime: string
  readonly endTime: string
}

/** A shift of the guard's own. */
export interface UpcomingSchedule extends DatedShift {
  readonly id: string
  /** Part of a swap that still waits for its answer. */
  readonly isPending: boolean
}

/** A colleague's shift, for which the guard may ask. */
export interface SwapOption extends DatedShift {
  readonly scheduleId: string
  readonly userId: string
  readonly userName: string
  readonly isPending: boolean
}

/** Asks to stay away from one shift. */
export interface ShiftLeaveRequest extends DatedShift {
  readonly id: string
  readonly status: string
  readonly reason: string
  readonly createdAt: string
}

export interface SwapRequest {
  readonly id: string
  readonly status: string
  readonly reason: string
  readonly createdAt: string
  /** Who asked, and the shift that they give away. */
  readonly requesting: SwapSide
  readonly target: SwapSide
}

export interface SwapSide extends DatedShift {
  readonly userName: string
}

export function readUpcomingSchedule(row: JsonMap): UpcomingSchedule {
  return { ...readShift(row), id: trimmedIn(row, 'id', 'serverId'), isPending: row.isPending === true }
}

export function readSwapOption(row: JsonMap): SwapOption {
  return {
    ...readShift(row),
    scheduleId: trimmedIn(row, 'scheduleId', 'id'),
    userId: trimmedIn(row, 'userId', 'user_id'),
    userName: trimmedIn(row, 'userName', 'user_name') || trimmedIn(asJsonMap(row.user), 'name'),
    isPending: row.isPending === true,
  }
}

export function readLeaveRequest(row: JsonMap): ShiftLeaveRequest {
  return { ...readShift(row, asJsonMap(row.schedule)), ...readRequest(row, 'PENDING') }
}

export function readSwapRequest(row: JsonMap): SwapRequest {
  return {
    ...readRequest(row, 'PENDING_TARGET'),
    requesting: readSide(row, 'requesting'),
    target: readSide(row, 'target'),
  }
}

/** The school sends a list as it is, or as the "data" of an object. */
export function rowsIn(answer: unknown): JsonMap[] {
  const list = isJsonMap(answer) ? answer.data : answer
  if (!Array.isArray(list) || !list.every(isJsonMap)) throw new TypeError('The answer is no list of records')
  return list
}

/** The requests that colleagues have sent to the guard, and the guard's own. */
export function readSwapRequests(answer: unknown) {
  if (!isJsonMap(answer)) throw new TypeError('The answer holds no requests')
  const read = (list: unknown) => rowsIn(list ?? []).map(readSwapRequest)
  return { incomingRequests: read(answer.incoming), outgoingRequests: read(answer.outgoing) }
}

/** "05 Mar 2024, 07:05"; a text that is no date stays as it is. */
export const formatSwapTimestamp = (text: string): string => formatDateText(text, 'dd MMM yyyy, HH:mm')

const trimmedIn = (row: JsonMap, ...keys: string[]) => textOr(valueIn(row, ...keys), '')

/** Fields that the record lacks are taken from its schedule. */
function readShift(row: JsonMap, schedule: JsonMap = {}): DatedShift {
  const text = (...keys: string[]) => trimmedIn(row, ...keys) || trimmedIn(schedule, ...keys)
  return {
    date: text('date'),
    shiftName: text('shiftName', 'shift_name'),
    startTime: formatClock(text('startTime', 'start_time')),
    endTime: formatClock(text('endTime', 'end_time')),
  }
}

const readRequest = (row: JsonMap, firstStatus: string) => ({
  id: trimmedIn(row, 'id'),
  status: trimmedIn(row, 'status') || firstStatus,
  reason: trimmedIn(row, 'reason'),
  createdAt: trimmedIn(row, 'createdAt'),
})

/** Its fields stand in the request, "requestingDate", or in objects of their own, "requestingSchedule". */
function readSide(row: JsonMap, side: 'requesting' | 'target'): SwapSide {
  const schedule = readShift(asJsonMap(row[`${side}Schedule`]))
  return {
    userName: trimmedIn(row, `${side}UserName`) || trimmedIn(asJsonMap(row[`${side}User`]), 'name'),
    date: trimmedIn(row, `${side}Date`) || schedule.date,
    shiftName: trimmedIn(row, `${side}ShiftName`) || schedule.shiftName,
    startTime: formatClock(trimmedIn(row, `${side}StartTime`)) || schedule.startTime,
    endTime: formatClock(trimmedIn(row, `${side}EndTime`)) || schedule.endTime,
  }
}
