import type {
  AttendanceModel,
  KegiatanAbsensiModel,
  MobileMenuConfigModel,
  PatrolModel,
  PostModel,
  ScheduleModel,
  SpecialTaskModel,
} from '@/core/database'
import type { DutyEntry } from '@/core/duty'

/** By the checkpoint's `serverId`. */
type PerPost = ReadonlyMap<string, string>

/** What the device knows of a person's day. Guards see their own duty, others all checkpoints. */
export interface DashboardState {
  /** Guards: of the next 30 days; others: of today. */
  readonly schedules: readonly ScheduleModel[]
  /** The duty that a guard is on, or that comes next. */
  readonly activeSchedule: ScheduleModel | null
  /** The guard's check-in for `activeSchedule`. */
  readonly shiftAttendance: AttendanceModel | null
  readonly patrolPosts: readonly PostModel[]
  readonly postStatuses: readonly DutyEntry[]
  readonly postNotes: PerPost
  readonly postTimeRanges: PerPost
  readonly postStartTimes: PerPost
  readonly postEndTimes: PerPost
  /** The person's scans of today, or since a night shift began; newest first. */
  readonly patrols: readonly PatrolModel[]
  /** From yesterday on: one may go on past midnight. */
  readonly specialTasks: readonly SpecialTaskModel[]
  readonly todayActivities: readonly KegiatanAbsensiModel[]
  /** In the order in which they are shown. */
  readonly menuConfigs: readonly MobileMenuConfigModel[]

  readonly sakitCount: number
  readonly izinCount: number
  readonly alphaCount: number
  readonly totalSantri: number

  /** The device's records are still being read, so an empty list does not mean that there are none. */
  readonly isLoading: boolean
  /** The device's records could not be read, so an empty list does not mean that there are none. */
  readonly hasLoadFailed: boolean

  readonly isSyncing: boolean
  /** Percent. */
  readonly syncProgress: number
  /** Why the last sync that the person started has failed, until the next one starts or any one succeeds. */
  readonly syncError: string | null
  /** What a successful sync has left open. */
  readonly syncStatusMessage: string | null
  readonly lastSyncAt: Date | null
  /** Records that the school does not have yet. */
  readonly pendingCount: number
}

export const initialDashboardState: DashboardState = {
  schedules: [],
  activeSchedule: null,
  shiftAttendance: null,
  patrolPosts: [],
  postStatuses: [],
  postNotes: new Map(),
  postTimeRanges: new Map(),
  postStartTimes: new Map(),
  postEndTimes: new Map(),
  patrols: [],
  specialTasks: [],
  todayActivities: [],
  menuConfigs: [],
  sakitCount: 0,
  izinCount: 0,
  alphaCount: 0,
  totalSantri: 0,
  isLoading: true,
  hasLoadFailed: false,
  isSyncing: false,
  syncProgress: 0,
  syncError: null,
  syncStatusMessage: null,
  lastSyncAt: null,
  pendingCount: 0,
}
