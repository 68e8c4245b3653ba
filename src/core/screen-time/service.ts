import { apiClientProvider } from '@/core/api/client'
import {
  type LocalDataService,
  localDataServiceProvider,
  ScreenTimeLogModel,
  type Stored,
} from '@/core/database'
import { platformProvider } from '@/core/device'
import { ownsDevice } from '@/core/session/owner'
import { normalizeRoleText } from '@/core/session/role-names'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { applyScreenTimeLimitToLogs } from '@/core/sync/download'
import { uploadScreenTimeLogs } from '@/core/sync/uploads'
import { Refusals } from '@/core/sync/uploads/refusals'
import { formatYmd, toWib } from '@/core/time'
import type { Platform } from '@/platform'
import { checkAutoCutoff } from './cutoff'
import { DEFAULT_LIMIT_SECONDS, readLimitSeconds, UNLIMITED_SECONDS } from './limit'
import { atLeastUsed, ScreenTimeLogs } from './logs'
import { type Shift, ShiftCounter } from './shift-counter'

const PROGRESS_MS = 10_000
const UPLOAD_MS = 30_000

export interface ScreenTimeState {
  /** Used in the current shift, or in the last one. */
  readonly activeSeconds: number
  readonly limitSeconds: number
  readonly isRunning: boolean
  readonly scheduleId: string | null
  /** "yyyy-MM-dd"; none while there is nothing to show. */
  readonly date: string | null
}

const idle: ScreenTimeState = {
  activeSeconds: 0,
  limitSeconds: DEFAULT_LIMIT_SECONDS,
  isRunning: false,
  scheduleId: null,
  date: null,
}

type Log = Stored<ScreenTimeLogModel>

const shiftOf = ({ userId, scheduleId }: Pick<ScreenTimeLogModel, 'userId' | 'scheduleId'>): Shift => ({
  userId: userId ?? '',
  scheduleId: scheduleId ?? '',
})

/** Guards may use their phone only for a while on duty. This counts it from check-in to check-out. */
export class ScreenTimeService extends Notifier<ScreenTimeState> {
  readonly #logs: ScreenTimeLogs
  readonly #counter: ShiftCounter
  readonly #refusals: Refusals
  #timers: AbortController | null = null

  constructor(
    container: Container,
    private readonly db: LocalDataService,
    private readonly platform: Platform,
  ) {
    super(container, idle)
    this.#logs = new ScreenTimeLogs(db.database)
    this.#counter = new ShiftCounter(platform.screenTime, platform.preferences)
    this.#refusals = new Refusals(platform.preferences)
  }

  get signedInUserId(): string | null {
    return this.container.get(sessionScopeProvider).userId
  }

  /** From now on, whoever signs in continues their own open shift. */
  followSession(ended: AbortSignal): void {
    let userId: string | null = null
    const look = () => {
      const next = this.signedInUserId
      if (next === userId) return
      userId = next
      this.#stopTimers()
      this.state = idle
      if (next) void this.initSession().catch(failed('Gagal memulihkan sesi'))
    }
    ended.addEventListener('abort', () => this.#stopTimers())
    ended.addEventListener('abort', this.container.sub(sessionScopeProvider, look))
    look()
  }

  /** At check-in. The empty text means a shift without a schedule. */
  async startMonitoring(userId: string, scheduleId: string): Promise<void> {
    const shift = { userId, scheduleId: scheduleId.trim() }
    const now = new Date()
    const today = formatYmd(toWib(now))
    const schedule = await this.db.findScheduleByServerId(shift.scheduleId).catch(() => null)
    const date = schedule?.date.trim() || today
    const limitSeconds = await this.#limit()

    const found = await this.#logToGoOnWith(shift, date, now)
    const log = found
      ? await this.#logs.change(
          found,
          stored => ({ scheduleId: stored.scheduleId || shift.scheduleId || null }),
          now,
        )
      : ScreenTimeLogModel.create({
          localId: crypto.randomUUID(),
          userId,
          scheduleId: shift.scheduleId || null,
          date,
          shiftInTime: now,
          limitSeconds,
          createdAt: now,
          updatedAt: now,
        })
    if (!found) await this.#logs.saveScreenTimeLog(log)
    await this.#counter.start(shift, log.activeSeconds, !found)
    if (this.signedInUserId !== userId) return
    this.state = {
      activeSeconds: log.activeSeconds,
      limitSeconds,
      isRunning: true,
      scheduleId: shift.scheduleId || null,
      date: today,
    }
    this.#startTimers()
  }

  /** At check-out of the shift `scheduleId`; gives the seconds that the device has counted. */
  async stopMonitoring({ scheduleId = '', autoCutoff = false } = {}): Promise<number> {
    const userId = this.signedInUserId
    const log = userId === null ? null : await this.#currentLog(userId)
    // The guard has begun the next shift before ending this one.
    if (scheduleId && log?.scheduleId && log.scheduleId !== scheduleId) return 0
    this.#stopTimers()
    if (!log) {
      this.state = idle
      return (await this.platform.screenTime.stop()) ?? 0
    }
    const seconds = await this.#counter.stop(shiftOf(log))
    await this.#close(log, seconds)
    if (autoCutoff) note('⏰ [ScreenTime] stopMonitoring via Auto-Cutoff berhasil diselesaikan.')
    await this.pushScreenTimeLogs()
    return seconds ?? 0
  }

  /** After a start of the application or a sign-in: the shift may still be going on. */
  async initSession(): Promise<void> {
    const userId = this.signedInUserId
    if (!userId) return
    await this.#counter.leaveOthers(userId)
    const now = new Date()
    const log =
      (await this.#logs.findOpenScreenTimeLog(userId)) ??
      (await this.#logs.findScreenTimeLogByDate(userId, formatYmd(toWib(now))))
    if (!log) return
    const shift = shiftOf(log)
    const seconds = atLeastUsed(log, await this.#counter.storedSecondsOf(shift))
    const stage = await this.#stageOf(log, now)
    if (stage === 'goes on') return this.#goOn(log, seconds, now)
    if (stage === 'closed') {
      if (await this.#counter.isRunningFor(shift)) await this.#counter.stop(shift)
      if (this.signedInUserId === userId) this.#show({ ...log, activeSeconds: seconds }, false)
      return
    }
    note('⚠️ [ScreenTime] initSession: shift sudah berakhir. Menutup sesi otomatis.')
    await this.#counter.stop(shift)
    // After a forgotten check-out the guard was off duty, so that use of the phone does not count.
    await this.#close(log, stage === 'forgotten' ? null : seconds)
  }

  /** Takes over what the device has counted, and ends a shift that its guard forgot. */
  async updateFromSystem(): Promise<void> {
    const userId = this.signedInUserId
    if (!this.state.isRunning || !userId) return
    const now = new Date()
    const log = await this.#currentLog(userId)
    if (!log) return
    if (!log.shiftOutTime && (await this.#isPastCutoff(log, now))) {
      note('⏰ [ScreenTime] Auto-cutoff dipicu saat updateFromSystem.')
      await this.stopMonitoring({ autoCutoff: true })
      return
    }
    const activeSeconds = atLeastUsed(log, await this.#counter.secondsOf(shiftOf(log)))
    await this.#logs.change(
      log,
      stored => (stored.shiftOutTime || stored.activeSeconds >= activeSeconds ? null : { activeSeconds }),
      now,
    )
    if (this.state.isRunning && this.signedInUserId === userId) this.patch({ activeSeconds })
  }

  /** Call it when the school may have changed the limit. */
  async syncLimitFromSettings(): Promise<void> {
    try {
      const limitSeconds = (await readLimitSeconds(this.platform.preferences)) ?? DEFAULT_LIMIT_SECONDS
      await applyScreenTimeLimitToLogs(this.db.database, limitSeconds)
      if (limitSeconds !== this.state.limitSeconds) this.patch({ limitSeconds })
    } catch (error) {
      failed('Error saat syncLimitFromSettings')(error)
    }
  }

  async pushScreenTimeLogs(): Promise<void> {
    const { userId, role, signal } = this.container.get(sessionScopeProvider)
    if (!userId || role === null) return
    const owner = { userId, role: normalizeRoleText(role) }
    const context = {
      api: this.container.get(apiClientProvider),
      db: this.db.database,
      log: note,
      refusals: this.#refusals,
      ownedBy: async () => !signal.aborted && (await ownsDevice(this.platform.secrets, owner)),
    }
    await uploadScreenTimeLogs(context, userId).catch(failed('Gagal push screen time ke server'))
  }

  /** The log of this shift, or one that is open; one that was left open by another shift is closed. */
  async #logToGoOnWith({ userId, scheduleId }: Shift, date: string, now: Date): Promise<Log | null> {
    const found =
      (await this.#logs.findScreenTimeLogBySchedule(userId, scheduleId)) ??
      (await this.#logs.findOpenScreenTimeLog(userId))
    const isOther = found?.date !== date || (scheduleId !== '' && (found.scheduleId ?? '') !== scheduleId)
    if (found && (found.shiftOutTime || !isOther)) return found
    if (found) await this.#logs.change(found, () => ({ shiftOutTime: now }), now)
    return scheduleId ? null : this.#logs.findScreenTimeLogByDate(userId, date)
  }

  async #currentLog(userId: string): Promise<Log | null> {
    const { scheduleId, date } = this.state
    return (
      (await this.#logs.findOpenScreenTimeLog(userId)) ??
      (await this.#logs.findScreenTimeLogBySchedule(userId, scheduleId ?? '')) ??
      (date ? this.#logs.findScreenTimeLogByDate(userId, date) : null)
    )
  }

  /** The log may be open although its shift is over. */
  async #stageOf(log: Log, now: Date): Promise<'closed' | 'forgotten' | 'checked out' | 'goes on'> {
    if (log.shiftOutTime) return 'closed'
    if (await this.#isPastCutoff(log, now)) return 'forgotten'
    return (await this.#hasCheckedOut(log)) ? 'checked out' : 'goes on'
  }

  /** The device may have counted on without the application; otherwise it begins again. */
  async #goOn(log: Log, seconds: number, now: Date): Promise<void> {
    const shift = shiftOf(log)
    if (await this.#counter.isRunningFor(shift)) await this.platform.screenTime.refreshAnchor()
    else await this.#counter.start(shift, log.activeSeconds, false)
    const limitSeconds = await readLimitSeconds(this.platform.preferences).catch(() => null)
    const current = await this.#logs.change(
      log,
      stored => ({
        activeSeconds: atLeastUsed(stored, seconds),
        limitSeconds: limitSeconds ?? stored.limitSeconds,
      }),
      now,
    )
    if (this.signedInUserId !== log.userId) return
    this.#show(current, true)
    this.#startTimers()
  }

  async #close(log: Log, seconds: number | null): Promise<void> {
    const now = new Date()
    const closed = await this.#logs.change(
      log,
      stored => ({ shiftOutTime: now, activeSeconds: atLeastUsed(stored, seconds) }),
      now,
    )
    if (this.signedInUserId === log.userId) this.#show(closed, false)
  }

  #show({ activeSeconds, limitSeconds, scheduleId, date }: ScreenTimeLogModel, isRunning: boolean): void {
    this.state = { activeSeconds, limitSeconds, isRunning, scheduleId, date }
  }

  async #isPastCutoff(log: Log, now: Date): Promise<boolean> {
    const schedule = await this.db.findScheduleByServerId(log.scheduleId ?? '').catch(() => null)
    return checkAutoCutoff(log, schedule, now)
  }

  async #hasCheckedOut({ userId, scheduleId }: Log): Promise<boolean> {
    const found = scheduleId?.trim()
      ? this.db.findShiftAttendance(scheduleId, userId ?? '').then(attendance => [attendance])
      : this.db
          .getTodayAttendances()
          .then(all => all.filter(each => each.userId === userId && !each.scheduleId))
    const attendances = await found.catch(() => [])
    return attendances.some(attendance => attendance?.checkOutTime)
  }

  #limit(): Promise<number> {
    return readLimitSeconds(this.platform.preferences).then(
      seconds => {
        if (seconds === UNLIMITED_SECONDS)
          note('ℹ️ [ScreenTime] Pemantauan dinonaktifkan oleh pengaturan server.')
        return seconds ?? DEFAULT_LIMIT_SECONDS
      },
      error => {
        failed('Error reading limit settings')(error)
        return DEFAULT_LIMIT_SECONDS
      },
    )
  }

  #startTimers(): void {
    this.#stopTimers()
    this.#timers = new AbortController()
    const repeat = (work: () => Promise<void>, pause: number) => {
      const timer = setInterval(() => void work().catch(failed('Gagal menarik data progres')), pause)
      this.#timers?.signal.addEventListener('abort', () => clearInterval(timer))
    }
    repeat(async () => {
      if (await this.platform.screenTime.isDeviceInteractive()) await this.updateFromSystem()
    }, PROGRESS_MS)
    repeat(() => this.pushScreenTimeLogs(), UPLOAD_MS)
  }

  #stopTimers(): void {
    this.#timers?.abort()
    this.#timers = null
  }
}

const note = (line: string) => console.debug(line)
const failed = (what: string) => (error: unknown) => console.warn(`⚠️ [ScreenTime] ${what}: ${error}`)

export const screenTimeServiceProvider = notifierProvider(
  (watch, container) =>
    new ScreenTimeService(container, watch(localDataServiceProvider), watch(platformProvider)),
)
