import type { NotificationModel } from '@/core/database'
import { type JsonMap, readJsonMap } from '@/core/json'

const leaves = '/izin?tab=0'
const shiftSwaps = '/izin?tab=1'
const exitPermits = '/riwayat_izin_keluar'

/** Where a notification leads that names only its type. */
const screenOfType: Readonly<Record<string, string>> = {
  absensi: '/absensi/riwayat',
  pelanggaran: '/riwayat_pelanggaran',
  izin: exitPermits,
  udzur: '/riwayat_sakit',
  patroli: '/scan',
  transaksi: '/riwayat_transaksi_kasir',
  bukuTamu: '/buku-tamu',
  kunjunganWali: '/kunjungan-wali',
  sync: '/activity',
}

/** For families, who only see their own child, these types lead to other screens. */
const familyScreenOfType: typeof screenOfType = {
  ...screenOfType,
  absensi: '/portal-santri?bagian=absensi',
  transaksi: '/portal-santri?bagian=tabungan',
}

/** Where a notification in the status bar leads, by what travels with it; none when it leads nowhere. */
export function tappedTargetOf(payload: JsonMap, isForFamily: boolean): string | null {
  if (isOwnLocation(payload.route)) return payload.route
  const names = (key: string) => (payload[key] ?? null) !== null
  if (names('swapRequestId')) return shiftSwaps
  if (names('scheduleId') || names('leaveRequestId') || payload.type === 'LEAVE_STATUS') return leaves
  const type = String(payload.type)
  if (isExitPermit(type)) return exitPermits
  const screens = isForFamily ? familyScreenOfType : screenOfType
  return Object.hasOwn(screens, type) ? (screens[type] ?? null) : null
}

type Message = Pick<NotificationModel, 'title' | 'body' | 'type' | 'data'>

/** Where an entry of the inbox leads, by its texts too; none when there is nothing to open. */
export function inboxTargetOf({ title, body, type, data }: Message): string | null {
  const payload = readJsonMap(data) ?? {}
  if (isOwnLocation(payload.route)) return payload.route
  if (isExitPermit(type)) return exitPermits

  const isSchedule = type === 'SCHEDULE'
  const isSwap =
    'swapRequestId' in payload || /tukar shift/i.test(title) || /tukar shift|pertukaran shift/i.test(body)
  if (isSchedule && isSwap) return shiftSwaps

  const isReplacement =
    'scheduleId' in payload || /izin|piket pengganti/i.test(title) || /pengganti|izin/i.test(body)
  return type === 'LEAVE_STATUS' || (isSchedule && isReplacement) ? leaves : null
}

const isExitPermit = (type: string) => type.toUpperCase() === 'EXIT_PERMIT'

/** A "route" comes from outside, and "//host" would be somebody else's page. */
const isOwnLocation = (route: unknown): route is string =>
  typeof route === 'string' && /^\/(?!\/)/.test(route)
