import { DAY, formatWib, HOUR, MINUTE } from '@/core/time'

export function formatRelativeTime(time: Date, now = new Date()): string {
  const age = now.getTime() - time.getTime()
  if (age < MINUTE) return 'Baru saja'
  if (age < HOUR) return `${Math.floor(age / MINUTE)} menit lalu`
  if (age < DAY) return `${Math.floor(age / HOUR)} jam lalu`
  return age < 8 * DAY ? `${Math.floor(age / DAY)} hari lalu` : formatWib(time, 'dd MMM yyyy')
}
