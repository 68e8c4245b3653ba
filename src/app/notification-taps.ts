import type { NotificationPayload } from '@/core/handles'
import { isOwnLocation } from '@/core/notifications'
import type { Container } from '@/core/state'
import { checkAndPrompt } from '@/features/updates'
import { overlaysProvider } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'

const screenOfType: Readonly<Record<string, string>> = {
  absensi: '/absensi/riwayat',
  pelanggaran: '/riwayat_pelanggaran',
  izin: '/riwayat_izin_keluar',
  udzur: '/riwayat_sakit',
  patroli: '/scan',
  transaksi: '/riwayat_transaksi_kasir',
  bukuTamu: '/buku-tamu',
  kunjunganWali: '/kunjungan-wali',
  sync: '/activity',
}

/** Opens the screen that a tapped notification names. What it says comes from outside. */
export function routeNotificationPayload(container: Container, payload: NotificationPayload): void {
  const stack = container.get(pageStackProvider.notifier)
  // An open sheet would cover the screen that the tap opens.
  container.get(overlaysProvider.notifier).closeAll()
  try {
    const route = textIn(payload, 'route')
    if (isOwnLocation(route)) {
      stack.push(route)
      return
    }
    const type = textIn(payload, 'type')
    const isLeave = type === 'LEAVE_STATUS' || (payload.leaveRequestId ?? null) !== null
    if (textIn(payload, 'swapRequestId') !== null) stack.go('/izin?tab=1')
    else if (textIn(payload, 'scheduleId') !== null || isLeave) stack.go('/izin?tab=0')
    else if (type === 'app_update' || type === 'update') {
      if (stack.top) void checkAndPrompt(container, { manual: true, throttled: false })
    } else if (type && Object.hasOwn(screenOfType, type)) stack.push(screenOfType[type] as string)
  } catch (error) {
    console.warn(`⚠️ [NotificationManager Callback] Navigation failed: ${error}`)
  }
}

function textIn(payload: NotificationPayload, key: string): string | null {
  const value = payload[key] ?? null
  if (value !== null && typeof value !== 'string') throw new TypeError(`"${key}" is no text`)
  return value
}
