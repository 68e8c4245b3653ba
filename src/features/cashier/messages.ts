import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'

export const CASH_PROBLEM = 'Tulis jumlah uang dalam rupiah bulat, misalnya 50.000'

/** Replaces the message before it: at a desk the last thing done counts. */
export function tell(
  container: Container,
  text: string,
  { isError = false, durationMs }: { isError?: boolean; durationMs?: number } = {},
): void {
  container.get(snackbarsProvider.notifier).show({
    text,
    colour: isError ? 'var(--error)' : 'var(--brand-deep)',
    textColour: 'var(--on-brand)',
    durationMs,
  })
}
