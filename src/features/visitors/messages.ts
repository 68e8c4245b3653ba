import type { Container } from '@/core/state'
import { showOutcome } from '@/ui/feedback'

/** Without a tone of its own: at this desk a card or a call is heard. `about` names what was tried. */
export function showVisitDeskSnackBar(
  container: Container,
  text: string,
  isSuccess = false,
  about?: string,
): void {
  showOutcome(container, text, { isError: !isSuccess, about })
}
