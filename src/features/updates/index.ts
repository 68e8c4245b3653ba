import type { Container } from '@/core/state'

export async function checkAndPrompt(
  _container: Container,
  _how: { manual: boolean; throttled: boolean },
): Promise<void> {}
