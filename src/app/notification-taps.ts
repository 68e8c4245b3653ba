import type { JsonMap } from '@/core/json'
import { tappedTargetOf } from '@/core/notifications'
import type { Container } from '@/core/state'
import { checkAndPrompt } from '@/features/updates'
import { openNotifiedPage } from '@/ui/notification-inbox'
import { tellAccessDenied } from './route-guard'

/** Follows a notification that was tapped in the status bar. One that leads nowhere leaves everything as it is. */
export function routeNotificationPayload(container: Container, payload: JsonMap): void {
  const target = tappedTargetOf(payload)
  if (target) {
    if (!openNotifiedPage(container, target)) tellAccessDenied(container)
  } else if (payload.type === 'app_update' || payload.type === 'update') {
    void checkAndPrompt(container, { manual: true, throttled: false })
  }
}
