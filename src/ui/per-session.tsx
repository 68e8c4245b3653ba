import { Fragment, type ReactNode, useState } from 'react'
import { sessionScopeProvider } from '@/core/session/scope'
import { useWatch } from './state'

/**
 * Begins its content anew when another person or role takes over, perhaps in another tab: what a screen follows has
 * ended with the last session. Whoever signs out sees it as it was until it is gone.
 */
export function PerSession({ children }: { children: ReactNode }) {
  const { userId, role } = useWatch(sessionScopeProvider)
  const now = userId && `${userId} ${role}`
  const [begun, setBegun] = useState(now)
  if (now && now !== begun) setBegun(now)
  return <Fragment key={begun}>{children}</Fragment>
}
