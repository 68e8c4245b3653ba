import { formatWib, toWib } from '@/core/time'

/** "1 jam 30 menit"; seconds do not count. */
export function formatUsageDuration(seconds: number): string {
  const hours = Math.floor(seconds / 3600)
  const minutes = Math.floor((seconds % 3600) / 60)
  if (hours === 0) return `${minutes} menit`
  return minutes === 0 ? `${hours} jam` : `${hours} jam ${minutes} menit`
}

/** "5/3 07:04" */
export function formatLastSyncTime(moment: Date): string {
  const { day, month } = toWib(moment)
  return `${day}/${month} ${formatWib(moment, 'HH:mm')}`
}
