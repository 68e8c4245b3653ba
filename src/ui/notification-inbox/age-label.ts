import { DAY, formatWib, HOUR, MINUTE } from '@/core/time'

export function notificationAgeLabel(sentAt: Date, now = new Date()): string {
  const age = now.getTime() - sentAt.getTime()
  if (age < MINUTE) return 'Baru saja'
  if (age < HOUR) return `${Math.floor(age / MINUTE)} menit yang lalu`
  if (age < DAY) return `${Math.floor(age / HOUR)} jam yang lalu`
  if (age < 7 * DAY) return `${Math.floor(age / DAY)} hari yang lalu`
  return formatWib(sentAt, 'dd MMM yyyy, HH:mm')
}
