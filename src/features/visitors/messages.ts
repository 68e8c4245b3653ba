import type { Container } from '@/core/state'
import { showOutcome } from '@/ui/feedback'

/** Plays no sound, because cards and calls are heard at this desk. `about` names what was tried. */
export function showVisitDeskSnackBar(
  container: Container,
  text: string,
  isSuccess = false,
  about?: string,
): void {
  showOutcome(container, text, { isError: !isSuccess, about })
}
