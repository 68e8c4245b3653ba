import { formatYmd } from '@/core/time'

/*
 * The device keeps the school's last answer about a prayer until the day ends: a desk that opens again without a network
 * must still know who is late.
 */
const keyOf = (kegiatanId: string) => `absensi_shalat_${kegiatanId}`

export function keepPrayerAnswer(kegiatanId: string, askedAt: Date, answer: unknown): void {
  localStorage.setItem(keyOf(kegiatanId), JSON.stringify([formatYmd(askedAt), answer]))
}

export function keptPrayerAnswer(kegiatanId: string, now: Date): unknown {
  const [day, answer] = JSON.parse(localStorage.getItem(keyOf(kegiatanId)) ?? '[]')
  return day === formatYmd(now) ? answer : null
}
