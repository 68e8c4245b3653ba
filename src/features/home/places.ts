import type { ComponentType } from 'react'
import type { DashboardState } from '@/core/dashboard'
import type { NotificationModel } from '@/core/database'
import type { Container } from '@/core/state'
import { ActivityFeedItem } from './activity/ActivityFeedItem'
import { showAllShiftsSheet } from './guard/AllShiftsSheet'
import { PatrolPostList } from './guard/PatrolPostList'
import { showPatrolPostsSheet } from './guard/PatrolPostsSheet'
import { ShiftScheduleStrip } from './guard/ShiftScheduleStrip'
import { TodayShiftCard } from './guard/TodayShiftCard'

type View = ComponentType<{ state: DashboardState }>

/**
 * What the guard's duty and the activity feed put into the home screen. A section whose view is missing is not
 * shown, and a tile whose sheet is missing says that it is being built.
 */
interface Places {
  /** In the header, under the name: the shifts and special tasks of today. */
  readonly TodayShiftCard?: View
  /** The row of "Jadwal Shift Satpam"; there is a shift to show. */
  readonly ShiftScheduleStrip?: View
  /** The cards of "Pos Patroli"; there is a checkpoint to show. */
  readonly PatrolPostList?: View
  readonly showAllShiftsSheet?: (container: Container, state: DashboardState) => void
  readonly showPatrolPostsSheet?: (container: Container, state: DashboardState) => void
  /** One entry of "Aktivitas Terkini". */
  readonly ActivityFeedItem?: ComponentType<{
    notification: NotificationModel
    position: number
    count: number
  }>
}

export const places: Places = {
  TodayShiftCard,
  ShiftScheduleStrip,
  PatrolPostList,
  showAllShiftsSheet,
  showPatrolPostsSheet,
  ActivityFeedItem,
}
