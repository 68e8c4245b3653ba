import type { Container } from '@/core/state'
import type { UpdateCheck } from './app-update-service'

/** Looks for a newer version and offers it. A check by hand (`manual`) also tells when there is none. */
export async function checkAndPrompt(container: Container, how: UpdateCheck): Promise<void> {
  // Loaded only when needed, so that the first screen does not wait for it.
  const { appUpdateServiceProvider } = await import('./app-update-service')
  await container.get(appUpdateServiceProvider).checkAndPrompt(how)
}
