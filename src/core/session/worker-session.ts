import { platformProvider } from '@/core/device'
import type { Container } from '@/core/state'
import { sessionScopeProvider } from './scope'
import { readStoredUser, STORED_USER } from './store'
import { parseUser, type UserModel } from './user'

/** Gives a service worker the session that the pages keep, for as long as it lasts. It signs nobody in or out. */
export async function followStoredSession(container: Container): Promise<UserModel | null> {
  const { secrets } = container.get(platformProvider)
  const scope = container.get(sessionScopeProvider.notifier)
  const follow = async () => {
    const stored = await readStoredUser(secrets)
    const user = stored && parseUser(stored)
    const { userId, role } = scope.state
    if (!user) scope.close()
    else if (user.id !== userId || user.role !== role) scope.open(user.id, user.role)
    return user
  }
  secrets.watch(STORED_USER, () => void follow().catch(() => scope.close()), container.disposed)
  return follow()
}
