import { platformProvider } from '@/core/device'
import type { Container } from '@/core/state'
import { snackbarsProvider } from '@/ui/overlays'

/** `what` names the number in the message. */
export async function copyNumber(container: Container, what: string, number: string): Promise<void> {
  const isCopied = await container.get(platformProvider).clipboard.copy(number)
  const text = isCopied ? `${what} disalin` : `${what} tidak dapat disalin`
  container.get(snackbarsProvider.notifier).show({ text, durationMs: isCopied ? 1000 : undefined })
}
