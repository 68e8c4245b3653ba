import type { PostScheduleModel, ScheduleModel } from '@/core/database'
import type { WibTime } from '@/core/time'
import type { Platform } from '@/platform'
import type { KeptKey } from '@/platform/preferences'
import { computeShiftWindow, isSlotOfShift } from './windows'

const PLANS: KeptKey = 'patrol_sop_snapshot_v1'
/** The order in which the plans were stored. The object of plans loses it: it sorts keys that look like numbers. */
const PLAN_ORDER: KeptKey = 'patrol_sop_snapshot_order'
const KEPT_PLANS = 4
const FREEZE_BEFORE_START = 30

export function postScheduleToJson(slot: PostScheduleModel): Record<string, string | number | null> {
  const {
    serverId,
    postId,
    shiftId,
    assignedUserId,
    activeDays,
    timeStart,
    timeEnd,
    guardIndex,
    keterangan,
  } = slot
  return { serverId, postId, shiftId, assignedUserId, activeDays, timeStart, timeEnd, guardIndex, keterangan }
}

/** Throws a `TypeError` when a value is missing or of another kind. */
export function postScheduleFromMap(map: Readonly<Record<string, unknown>>): PostScheduleModel {
  const text = (key: string) => {
    const value = map[key]
    if (typeof value !== 'string') throw new TypeError(`${key} of a patrol slot is no text`)
    return value
  }
  const textOrNull = (key: string) => (map[key] == null ? null : text(key))
  const { guardIndex } = map
  if (!Number.isInteger(guardIndex)) throw new TypeError('guardIndex of a patrol slot is no whole number')
  return {
    serverId: text('serverId'),
    postId: text('postId'),
    shiftId: text('shiftId'),
    assignedUserId: textOrNull('assignedUserId'),
    activeDays: text('activeDays'),
    timeStart: text('timeStart'),
    timeEnd: text('timeEnd'),
    guardIndex: guardIndex as number,
    keterangan: textOrNull('keterangan'),
  }
}

/**
 * The patrol slots of a duty. Shortly before it begins they are frozen on the device, so that a change at the school
 * does not affect a guard who is already on patrol. If they cannot be stored, the school's current slots are shown.
 */
export async function mergePatrolSop(
  { preferences, tabs }: Pick<Platform, 'preferences' | 'tabs'>,
  schedule: ScheduleModel,
  slots: readonly PostScheduleModel[],
  nowWib: WibTime,
): Promise<PostScheduleModel[]> {
  const current = slots.filter(slot => isSlotOfShift(slot, schedule))
  const shift = computeShiftWindow(schedule)
  const isDue = shift !== null && nowWib >= shift.start.plusMinutes(-FREEZE_BEFORE_START)

  const freeze = async () => {
    const read = (key: string) => preferences.text(key).then(parseJson, () => null)
    const plans = new Map(Object.entries((await read(PLANS)) ?? {}))
    const plan = readPlan(plans.get(schedule.serverId), schedule)
    if (plan || !schedule.serverId || !current.length || !isDue) return plan

    const order = Object.values((await read(PLAN_ORDER)) ?? {})
    const earlier = [...plans.keys()]
      .filter(id => id !== schedule.serverId)
      .sort((a, b) => order.indexOf(a) - order.indexOf(b))
    const kept = [...earlier, schedule.serverId].slice(-KEPT_PLANS)
    plans.set(schedule.serverId, current.map(postScheduleToJson))
    await preferences.setAll({
      [PLANS]: JSON.stringify(Object.fromEntries(kept.map(id => [id, plans.get(id)]))),
      [PLAN_ORDER]: JSON.stringify(kept),
    })
    return current
  }
  const frozen = await tabs.withLock(PLANS, freeze).catch(error => {
    console.warn(`⚠️ [PATROLI] Rencana patroli tidak dapat disimpan: ${error}`)
    return null
  })
  return frozen ?? current
}

/** None for a plan that is damaged or belongs to another shift: the guard would have nothing to patrol. */
function readPlan(stored: unknown, schedule: ScheduleModel): PostScheduleModel[] | null {
  if (!Array.isArray(stored)) return null
  try {
    const plan = stored.map(postScheduleFromMap)
    return plan.some(slot => isSlotOfShift(slot, schedule)) ? plan : null
  } catch {
    return null
  }
}

function parseJson(text: string | null): object | null {
  try {
    const value: unknown = JSON.parse(text ?? '{}')
    return typeof value === 'object' ? value : null
  } catch {
    return null
  }
}
