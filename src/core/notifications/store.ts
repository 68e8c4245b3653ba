import { apiClientProvider } from '@/core/api/client'
import type { SchoolApi } from '@/core/api/contract'
import { apiPath } from '@/core/api/path'
import {
  filterNotificationByUserId,
  filterNotificationUnread,
  type LocalDatabase,
  localDatabaseProvider,
  type NotificationModel,
  sortNotificationBySentAtDesc,
  watchQuery,
} from '@/core/database'
import { currentUserIdProvider } from '@/core/session/scope'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'

export interface NotificationStoreState {
  /** Newest first. */
  readonly notifications: readonly NotificationModel[]
  readonly unreadCount: number
  readonly isLoading: boolean
  readonly hasLoadFailed: boolean
}

/** What the school has told the signed-in person. The synchronisation brings it. */
export class NotificationStoreNotifier extends Notifier<NotificationStoreState> {
  #reading = new Latest()

  constructor(
    container: Container,
    private readonly userId: string | null,
    private readonly database: LocalDatabase,
    private readonly api: SchoolApi,
  ) {
    super(container, { notifications: [], unreadCount: 0, isLoading: userId !== null, hasLoadFailed: false })
  }

  protected override start(watching: AbortSignal): void {
    this.#reading = new Latest(watching)
    this.reload()
  }

  reload(): void {
    if (!this.userId) return
    this.patch({ isLoading: true, hasLoadFailed: false })
    watchQuery(
      this.database.notificationCollection.find(
        filterNotificationByUserId(this.userId),
        sortNotificationBySentAtDesc,
      ),
      notifications => {
        const unreadCount = notifications.filter(each => !each.isRead).length
        this.patch({ notifications, unreadCount, isLoading: false, hasLoadFailed: false })
      },
      this.#reading.next().signal,
      () => this.patch({ isLoading: false, hasLoadFailed: true }),
    )
  }

  /** Rejects when the device could not store it; without the school it stays read here. */
  async markNotificationRead(serverId: string): Promise<void> {
    const { notificationCollection } = this.database
    await notificationCollection.write(async () => {
      const found = await notificationCollection.withKeys([serverId])
      await this.#storeAsRead(found.filter(each => !each.isRead))
    })
    await this.#tellSchool(
      `status baca ke server untuk ${serverId}`,
      () => apiPath`notifications/${serverId}/read`,
    )
  }

  async markAllNotificationsRead(): Promise<void> {
    if (!this.userId) return
    const mine = filterNotificationByUserId(this.userId)
    const { notificationCollection } = this.database
    await notificationCollection.write(async () =>
      this.#storeAsRead(await notificationCollection.find(mine, filterNotificationUnread).all()),
    )
    await this.#tellSchool('read-all ke server', () => 'notifications/read-all')
  }

  #storeAsRead(unread: readonly NotificationModel[]): Promise<void> {
    return this.database.notificationCollection.putAll(unread.map(each => ({ ...each, isRead: true })))
  }

  async #tellSchool(what: string, path: () => string): Promise<void> {
    try {
      await this.api.apiPatch(path(), {})
    } catch (error) {
      console.warn(`⚠️ [Notifications] Gagal sinkronisasi ${what}: ${error}`)
    }
  }
}

// A role switch keeps the person, and so what is shown.
export const notificationStoreProvider = notifierProvider(
  (watch, container) =>
    new NotificationStoreNotifier(
      container,
      watch(currentUserIdProvider),
      watch(localDatabaseProvider),
      watch(apiClientProvider),
    ),
)
