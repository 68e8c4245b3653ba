import { formatWib } from '@/core/time'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

export function notificationAgeLabel(sentAt: Date, now = new Date()): string {
  const age = now.getTime() - sentAt.getTime()
  if (age < MINUTE) return 'Baru saja'
  if (age < HOUR) return `${Math.floor(age / MINUTE)} menit yang lalu`
  if (age < DAY) return `${Math.floor(age / HOUR)} jam yang lalu`
  if (age < 7 * DAY) return `${Math.floor(age / DAY)} hari yang lalu`
  return formatWib(sentAt, 'dd MMM yyyy, HH:mm')
}
