import { showEventNotification } from '@/core/notifications'
import { scanFeedbackServiceProvider } from '@/core/sounds'
import type { Container } from '@/core/state'

/** The result of a scan, as the guard reads it. */
export interface ScanOutcome {
  /** A "warned" scan is recorded, too, but was late or early. */
  readonly verdict: 'refused' | 'counted' | 'warned'
  readonly message: string
  /** Something new is on the device now: the school and the home screen want to know. */
  readonly isStored?: boolean
  readonly isEvent?: boolean
  readonly postName?: string
  readonly sop?: string
  readonly patrolTime?: string
  readonly distanceMeters?: number | null
}

export const refused = (message: string, postName?: string): ScanOutcome => ({
  verdict: 'refused',
  message,
  postName,
})

/** Plays the outcome's sound, and notifies the guard of a success, without holding up the scan. */
export function reportDutyScanResult(container: Container, outcome: ScanOutcome): void {
  const { verdict, message, isEvent, postName } = outcome
  const feedback = container.get(scanFeedbackServiceProvider)
  if (verdict === 'refused') {
    feedback.playErrorFeedback()
    return
  }
  if (verdict === 'warned') feedback.playWarningHaptic()
  else feedback.playSuccessFeedback()
  void showEventNotification(container, {
    category: 'patroli',
    title: isEvent ? 'Absen Acara Berhasil' : 'Patroli Checkpoint Berhasil',
    body: isEvent || !postName ? message : `Scan berhasil untuk pos: ${postName}`,
    payload: { route: '/', type: 'patroli' },
  })
}
