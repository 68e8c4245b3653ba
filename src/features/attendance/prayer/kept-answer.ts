import { formatYmd } from '@/core/time'

/*
 * This tab keeps the school's last answer about a prayer until the day ends: a desk that is reloaded without a network
 * must still know who is late.
 */
const keyOf = (kegiatanId: string) => `absensi_shalat_${kegiatanId}`

export function keepPrayerAnswer(kegiatanId: string, askedAt: Date, answer: unknown): void {
  sessionStorage.setItem(keyOf(kegiatanId), JSON.stringify([formatYmd(askedAt), answer]))
}

export function keptPrayerAnswer(kegiatanId: string, now: Date): unknown {
  const [day, answer] = JSON.parse(sessionStorage.getItem(keyOf(kegiatanId)) ?? '[]')
  return day === formatYmd(now) ? answer : null
}
