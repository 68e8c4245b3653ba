import { Fragment, type ReactNode, useState } from 'react'
import { sessionScopeProvider } from '@/core/session/scope'
import { useWatch } from './state'

/**
 * Mounts its content again when another person or role takes over, perhaps in another tab: what a screen follows ends
 * with its session. During sign-out the content stays as it was until the page is gone.
 */
export function PerSession({ children }: { children: ReactNode }) {
  const { userId, role } = useWatch(sessionScopeProvider)
  const now = userId && `${userId} ${role}`
  const [begun, setBegun] = useState(now)
  if (now && now !== begun) setBegun(now)
  return <Fragment key={begun}>{children}</Fragment>
}
