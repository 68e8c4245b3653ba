import { formatYmd } from '@/core/time'

const PASS = 'absensi_staff_pass'
const passFor = (userId: string, kegiatanId: string) =>
  JSON.stringify([userId, kegiatanId, formatYmd(new Date())])

/**
 * Whether this person has confirmed the password for this activity today. Without it, a desk does not open. The tab's
 * pass ends when the application is closed; the device's outlives that.
 */
export function hasStaffPass(userId: string, kegiatanId: string, kept = sessionStorage): boolean {
  return kept.getItem(PASS) === passFor(userId, kegiatanId)
}

export function leaveStaffPass(userId: string, kegiatanId: string): void {
  for (const kept of [sessionStorage, localStorage]) kept.setItem(PASS, passFor(userId, kegiatanId))
}

/** Leaving the desk ends the pass: whoever opens it next is asked for the password again. */
export function endStaffPass(): void {
  for (const kept of [sessionStorage, localStorage]) kept.removeItem(PASS)
}
