import { platformProvider } from '@/core/device'
import type { Container } from '@/core/state'

/** A touch is felt before anything opens. */
export function lightHaptic(container: Container): void {
  container.get(platformProvider).vibration.tap()
}
