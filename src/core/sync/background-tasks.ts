import type { BackgroundTasks } from '@/platform/background-sync'
import { log } from './log'

/** Sends what waits, once, as soon as there is a network. */
export const UPLOAD_TASK = 'ordana-upload-once'
const PERIODIC_TASK = 'ordana-periodic-sync'

export async function registerBackgroundSync(tasks: BackgroundTasks): Promise<void> {
  try {
    await tasks.registerPeriodic(PERIODIC_TASK, 15 * 60_000)
    log('✅ [BackgroundSync] Background periodic sync worker terdaftar (15m interval).')
  } catch (error) {
    log(`⚠️ [BackgroundSync] Gagal menginisialisasi background task runner: ${error}`)
  }
}
