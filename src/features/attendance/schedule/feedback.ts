import { connectivityServiceProvider } from '@/core/api/connectivity'
import { ApiException, changeFailureText } from '@/core/api/contract'
import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'

export function showScheduleSnack(container: Container, text: string, { isError = false } = {}): void {
  container.get(snackbarsProvider.notifier).show({ text, colour: isError ? '#ba1a1a' : '#1b6e3c' })
}

/** The schedule is changed at the school only; tells so when the device is offline. */
export async function ensureOnlineForScheduleChange(container: Container): Promise<boolean> {
  if (await container.get(connectivityServiceProvider).hasConnection()) return true
  const text = 'Memerlukan koneksi internet untuk mengubah jadwal kegiatan.'
  showScheduleSnack(container, text, { isError: true })
  return false
}

/** What people read when the school has refused a change. */
export const refusalOf = (error: unknown, introduction: string) =>
  error instanceof ApiException ? error.message : `${introduction}: ${error}`

/** What people read when a change has failed; it may have been made all the same. */
export const reasonOf = (error: unknown, introduction: string) =>
  changeFailureText(error, refusalOf(error, introduction))
