import { watchSyncEnd } from '@/core/dashboard'
import { platformProvider } from '@/core/device'
import { profileKpiProvider } from '@/core/kpi'
import type { Container } from '@/core/state'

/** Loads the pay now, whenever the phone is taken out again, and after each synchronisation. Returns its end. */
export function keepFresh(container: Container): () => void {
  const ended = new AbortController()
  const load = () => void container.get(profileKpiProvider.notifier).loadProfileKpi()
  container.get(platformProvider).lifecycle.watch(state => void (state === 'resumed' && load()), ended.signal)
  ended.signal.addEventListener('abort', watchSyncEnd(container, load))
  load()
  return () => ended.abort()
}
