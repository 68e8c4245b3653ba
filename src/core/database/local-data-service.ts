import { readJsonMap } from '@/core/json'
import { dayWindow, formatYmd, HOUR, indonesianDayName, toWib, type WibTime, wibToUtc } from '@/core/time'
import type { Preferences } from '@/platform/preferences'
import * as step from './catalogue'
import type { Brevity } from './conditions'
import { sharedWatch } from './live'
import type { LocalDatabase } from './local-database'
import type {
  AbsensiModel,
  AttendanceModel,
  KegiatanAbsensiModel,
  MobileMenuConfigModel,
  PatrolModel,
  PostModel,
  PostScheduleModel,
  SantriModel,
  ScheduleModel,
  SpecialTaskModel,
} from './models'
import { pruneSyncedHistory } from './prune'
import type { Stored } from './stored'
import { deskCollections } from './waiting'

/** What screens and the synchronisation ask of the device's records. */
export class LocalDataService {
  constructor(
    readonly database: LocalDatabase,
    private readonly preferences: Preferences,
    private readonly now: () => Date = () => new Date(),
  ) {}

  openLocalDatabase(): Promise<void> {
    return this.database.open()
  }

  async replaceMenuConfigs(menus: readonly MobileMenuConfigModel[]): Promise<void> {
    const { mobileMenuConfigCollection: collection } = this.database
    await collection.write(async () => {
      await collection.clear()
      await collection.putAll(menus)
    })
  }

  getMenuConfigs(): Promise<Stored<MobileMenuConfigModel>[]> {
    return this.database.mobileMenuConfigCollection.find(step.sortMenuConfigByOrderIndex).all()
  }

  /** The dashboard's counters as they were last shown; none when they cannot be read. */
  async readDashboardStatsCache(): Promise<Record<string, number> | null> {
    const stats = readJsonMap(await this.preferences.text('dashboard_stats_pref'))
    return stats && Object.values(stats).every(Number.isInteger) ? (stats as Record<string, number>) : null
  }

  getTodayAttendances(): Promise<Stored<AttendanceModel>[]> {
    const { start, end } = dayWindow(this.now())
    return this.database.attendanceCollection
      .find(step.filterAttendanceCreatedAtBetween(start, end), step.sortAttendanceByCreatedAtDesc)
      .all()
  }

  /** The attendance of one duty; without a duty the user's latest of that day. */
  findShiftAttendance(
    scheduleId: string,
    userId: string,
    date: Date = this.now(),
  ): Promise<Stored<AttendanceModel> | null> {
    const ofUser = step.filterAttendanceByUserId(userId)
    const { attendanceCollection } = this.database
    if (scheduleId)
      return attendanceCollection.find(ofUser, step.filterAttendanceByScheduleId(scheduleId)).first()
    const { start, end } = dayWindow(date)
    return attendanceCollection
      .find(ofUser, step.filterAttendanceCreatedAtBetween(start, end), step.sortAttendanceByCreatedAtDesc)
      .first()
  }

  async findScheduleByServerId(serverId: string): Promise<Stored<ScheduleModel> | null> {
    const key = serverId.trim()
    return key ? this.database.scheduleCollection.find(step.filterScheduleByServerId(key)).first() : null
  }

  getOpenShiftAttendances(userId: string): Promise<Stored<AttendanceModel>[]> {
    const now = this.now().getTime()
    return this.database.attendanceCollection
      .find(
        step.filterAttendanceByUserId(userId),
        step.filterAttendanceNotCheckedOut,
        step.filterAttendanceCheckInBetween(new Date(now - 36 * HOUR), new Date(now + 24 * HOUR)),
        step.sortAttendanceByCheckInDesc,
      )
      .all()
  }

  /** Screen-time logs do not count, because they must not keep anybody from signing out. */
  async countUnsyncedRecords(): Promise<number> {
    const tables = deskCollections(this.database)
    try {
      const counts = await this.database.read(tables, () =>
        Promise.all(tables.map(table => table.countWaiting())),
      )
      return counts.reduce((sum, count) => sum + count, 0)
    } catch {
      return 0
    }
  }

  /** The same, live. All who watch it share one count. */
  readonly watchUnsyncedCount = sharedWatch(() => this.countUnsyncedRecords())

  async getAllKegiatan(): Promise<Stored<KegiatanAbsensiModel>[]> {
    return (await this.database.kegiatanAbsensiCollection.all()).sort(step.compareByStartTime)
  }

  async getKegiatanForDay(date: Date | WibTime = this.now()): Promise<Stored<KegiatanAbsensiModel>[]> {
    const dayName = indonesianDayName(date)
    return (await this.getAllKegiatan()).filter(kegiatan => step.isActiveOnDay(kegiatan, dayName))
  }

  /** From the start of today, or from `since`, to the end of today. An empty `userId` means everybody. */
  getPatrolsSince(userId: string, since?: WibTime): Promise<Stored<PatrolModel>[]> {
    const { start, end } = dayWindow(this.now())
    return this.database.patrolCollection
      .find(
        step.filterPatrolScanTimeBetween(since ? wibToUtc(since) : start, end),
        ...(userId ? [step.filterPatrolByUserId(userId)] : []),
        step.sortPatrolByScanTimeDesc,
      )
      .all()
  }

  /** From yesterday on, because an event may go on past midnight; the earliest first. */
  getUpcomingSpecialTasks(): Promise<Stored<SpecialTaskModel>[]> {
    const yesterday = toWib(this.now()).plusDays(-1)
    return this.database.specialTaskCollection
      .find(step.filterSpecialTaskFromDate(formatYmd(yesterday)), ...step.sortSpecialTaskByStart)
      .all()
  }

  /** The earliest first. */
  getAllSpecialTasks(): Promise<Stored<SpecialTaskModel>[]> {
    return this.database.specialTaskCollection.find(...step.sortSpecialTaskByStart).all()
  }

  getAllPostSchedules(): Promise<Stored<PostScheduleModel>[]> {
    return this.database.postScheduleCollection.all()
  }

  getAllPosts(): Promise<Stored<PostModel>[]> {
    return this.database.postCollection.find(step.sortPostByOrderIndex).all()
  }

  getSchedulesForDate(userId: string, date: string): Promise<Stored<ScheduleModel>[]> {
    return this.database.scheduleCollection
      .find(step.filterScheduleByUserId(userId), step.filterScheduleByDate(date))
      .all()
  }

  getSchedulesInRange(userId: string, first: string, last: string): Promise<Stored<ScheduleModel>[]> {
    return this.database.scheduleCollection
      .find(
        step.filterScheduleByUserId(userId),
        step.filterScheduleDateFrom(first),
        step.filterScheduleDateUpTo(last),
        step.sortScheduleByDate,
      )
      .all()
  }

  /** Lists that show no faces ask for the students `withoutFace`. */
  getAllSantri(...steps: Brevity[]): Promise<Stored<SantriModel>[]> {
    return this.database.santriCollection.find(...steps).all()
  }

  async saveAttendanceRecord(record: AbsensiModel): Promise<void> {
    record.localId ||= crypto.randomUUID()
    await this.database.absensiCollection.put(record)
  }

  pruneSyncedHistory(): Promise<void> {
    return pruneSyncedHistory(this.database, this.now())
  }
}
