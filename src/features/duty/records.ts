import { ActivityLogModel, type LocalDataService } from '@/core/database'

/** Whose scan it is, when, and on which device. */
export interface Scanner {
  readonly db: LocalDataService
  readonly userId: string
  readonly now: Date
}

type Entry = Pick<ActivityLogModel, 'activityType' | 'notes' | 'radiusValid'> & Partial<ActivityLogModel>

/** Call it in the transaction that stores what the log entry is about. */
export function saveActivityLogRecord({ db, userId, now }: Scanner, entry: Entry): Promise<void> {
  const localId = crypto.randomUUID()
  return db.database.activityLogCollection.put(
    ActivityLogModel.create({ localId, userId, timestamp: now, createdAt: now, synced: false, ...entry }),
  )
}
