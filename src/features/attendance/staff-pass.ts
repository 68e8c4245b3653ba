import { formatYmd } from '@/core/time'

const PASS = 'absensi_staff_pass'

const passFor = (userId: string, kegiatanId: string, now: Date) =>
  JSON.stringify([userId, kegiatanId, formatYmd(now)])

/**
 * Whether this person has confirmed the password for this activity today, in this tab. A desk that opens
 * without a pass leads back to the choice of the activity.
 */
export function hasStaffPass(userId: string, kegiatanId: string, now = new Date()): boolean {
  return sessionStorage.getItem(PASS) === passFor(userId, kegiatanId, now)
}

/** The pass survives a reload, and ends with the tab at the latest. */
export function leaveStaffPass(userId: string, kegiatanId: string, now = new Date()): void {
  sessionStorage.setItem(PASS, passFor(userId, kegiatanId, now))
}

/** Leaving the desk ends the pass: whoever opens it next is asked for the password again. */
export function endStaffPass(): void {
  sessionStorage.removeItem(PASS)
}
