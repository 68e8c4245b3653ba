import { platformProvider } from '@/core/device'
import type { Container } from '@/core/state'

/** Confirms a tap at once, before the page or sheet has opened. */
export function lightHaptic(container: Container): void {
  container.get(platformProvider).vibration.tap()
}
