import { type LocalDatabase, localDatabaseProvider, watchDatabase } from '@/core/database'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notifierProvider, provider } from '@/core/state'
import { type ActivityLogEntry, logEntriesOf } from './log-entries'
import {
  getUserAttendances,
  getUserExitPermits,
  getUserGuestEntries,
  getUserPatrols,
  getUserViolations,
} from './user-records'

interface ActivityLogState {
  /** Newest first. */
  readonly entries: readonly ActivityLogEntry[]
  readonly isLoading: boolean
  readonly hasLoadFailed: boolean
}

/** What the signed-in person has entered on this device; follows the records as they change and are sent. */
export class ActivityLogNotifier extends Notifier<ActivityLogState> {
  #reading = new Latest()

  constructor(
    container: Container,
    private readonly userId: string | null,
    private readonly database: LocalDatabase,
  ) {
    super(container, { entries: [], isLoading: Boolean(userId), hasLoadFailed: false })
  }

  protected override start(watching: AbortSignal): void {
    this.#reading = new Latest(watching)
    void this.loadActivityLog()
  }

  /** Settles when the records were read, or could not be. */
  loadActivityLog(): Promise<void> {
    const { userId, database } = this
    if (!userId) return Promise.resolve()
    this.patch({ isLoading: true, hasLoadFailed: false })
    const { signal } = this.#reading.next()
    return new Promise(resolve => {
      signal.addEventListener('abort', () => resolve())
      const show = (change: Partial<ActivityLogState>) => {
        this.patch({ isLoading: false, hasLoadFailed: false, ...change })
        resolve()
      }
      watchDatabase(
        () => readEntries(database, userId),
        entries => show({ entries }),
        signal,
        () => show({ hasLoadFailed: true }),
      )
    })
  }
}

async function readEntries(database: LocalDatabase, userId: string): Promise<ActivityLogEntry[]> {
  const [attendances, patrols, violations, permits, guests] = await Promise.all([
    getUserAttendances(database, userId),
    getUserPatrols(database, userId),
    getUserViolations(database, userId),
    getUserExitPermits(database, userId),
    getUserGuestEntries(database, userId),
  ])
  return logEntriesOf({ attendances, patrols, violations, permits, guests })
}

const userIdProvider = provider(watch => watch(sessionScopeProvider).userId)

export const activityLogProvider = notifierProvider(
  (watch, container) =>
    new ActivityLogNotifier(container, watch(userIdProvider), watch(localDatabaseProvider)),
)
