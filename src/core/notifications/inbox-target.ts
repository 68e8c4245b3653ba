import type { NotificationModel } from '@/core/database'
import { isOwnLocation, readPayload } from './payload'

export interface InboxTarget {
  readonly location: string
  /** "push" lays it on the current page, "go" takes that page's place. */
  readonly how: 'push' | 'go'
}

type Message = Pick<NotificationModel, 'title' | 'body' | 'type' | 'data'>

/** The screen that an entry of the inbox is about; none when it only wants to be read. */
export function inboxTargetOf({ title, body, type, data }: Message): InboxTarget | null {
  const payload = readPayload(data) ?? {}
  if (isOwnLocation(payload.route)) return { how: 'push', location: payload.route }
  if (type.toUpperCase() === 'EXIT_PERMIT') return { how: 'push', location: '/riwayat_izin_keluar' }

  const isSchedule = type === 'SCHEDULE'
  const isSwap =
    'swapRequestId' in payload || /tukar shift/i.test(title) || /tukar shift|pertukaran shift/i.test(body)
  if (isSchedule && isSwap) return { how: 'go', location: '/izin?tab=1' }

  const isReplacement =
    'scheduleId' in payload || /izin|piket pengganti/i.test(title) || /pengganti|izin/i.test(body)
  if (type === 'LEAVE_STATUS' || (isSchedule && isReplacement)) return { how: 'go', location: '/izin?tab=0' }
  return null
}
