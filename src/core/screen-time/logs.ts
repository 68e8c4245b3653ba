import {
  equal,
  filterScreenTimeLogOpen,
  type LocalDatabase,
  matchUserId,
  type ScreenTimeLogModel,
  type Stored,
} from '@/core/database'

type Log = Stored<ScreenTimeLogModel>

/** The guards' logs of their screen time on this device. */
export class ScreenTimeLogs {
  constructor(private readonly database: LocalDatabase) {}

  async findOpenScreenTimeLog(userId: string): Promise<Log | null> {
    const open = await this.#of(userId, filterScreenTimeLogOpen).all()
    const startOf = ({ shiftInTime }: Log) => shiftInTime?.getTime() ?? 0
    return open.sort((a, b) => startOf(b) - startOf(a))[0] ?? null
  }

  async findScreenTimeLogBySchedule(userId: string, scheduleId: string): Promise<Log | null> {
    const id = scheduleId.trim()
    return id ? this.#of(userId, equal('scheduleId', id)).first() : null
  }

  findScreenTimeLogByDate(userId: string, date: string): Promise<Log | null> {
    return this.#of(userId, equal('date', date)).first()
  }

  saveScreenTimeLog(log: ScreenTimeLogModel): Promise<void> {
    return this.database.screenTimeLogCollection.put(log)
  }

  /** Changes what is stored now, not what was read a while ago; gives the changed log. */
  async change(
    log: Log,
    change: (stored: Log) => Partial<ScreenTimeLogModel> | null,
    now: Date,
  ): Promise<Log> {
    const { screenTimeLogCollection: logs } = this.database
    return logs.write(async () => {
      const stored = (await logs.get(log.id)) ?? log
      const changes = change(stored)
      if (!changes) return stored
      const next = { ...stored, isSynced: false, updatedAt: now, ...changes }
      next.isExceeded = next.activeSeconds >= next.limitSeconds
      await logs.put(next)
      return next
    })
  }

  #of(userId: string, ...steps: Parameters<LocalDatabase['screenTimeLogCollection']['find']>) {
    return this.database.screenTimeLogCollection.find(matchUserId(userId), ...steps)
  }
}

/** Within one shift the used seconds never become fewer. */
export const atLeastUsed = (log: Log, seconds: number | null) => Math.max(log.activeSeconds, seconds ?? 0)
