import type { JsonMap } from '@/core/json'
import { tappedTargetOf } from '@/core/notifications'
import { authNotifierProvider } from '@/core/session/auth'
import { isStudentOrGuardian } from '@/core/session/roles'
import type { Container } from '@/core/state'
import { checkAndPrompt } from '@/features/updates'
import { openNotifiedPage } from '@/ui/notification-inbox'
import { tellAccessDenied } from './route-guard'

/** Follows a notification that was tapped in the status bar. One that leads nowhere leaves everything as it is. */
export function routeNotificationPayload(container: Container, payload: JsonMap): void {
  const { user } = container.get(authNotifierProvider)
  const target = tappedTargetOf(payload, isStudentOrGuardian(user))
  if (target) {
    if (!openNotifiedPage(container, target, payload)) tellAccessDenied(container)
  } else if (payload.type === 'app_update' || payload.type === 'update') {
    void checkAndPrompt(container, { manual: true, throttled: false })
  }
}
