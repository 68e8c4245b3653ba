import { Listeners } from './listeners'

export type LifecycleState = 'resumed' | 'paused'

export interface Lifecycle {
  readonly current: LifecycleState
  watch(changed: (state: LifecycleState) => void, signal: AbortSignal): void
}

export function browserLifecycle(): Lifecycle {
  // The service worker has no document, and works in the background only.
  const current = () => (globalThis.document?.visibilityState === 'visible' ? 'resumed' : 'paused')
  return {
    get current() {
      return current()
    },
    watch: (changed, signal) =>
      globalThis.document?.addEventListener('visibilitychange', () => changed(current()), { signal }),
  }
}

export function scriptedLifecycle() {
  const listeners = new Listeners<[state: LifecycleState]>()
  const lifecycle = {
    current: 'resumed' as LifecycleState,
    pause: () => turn('paused'),
    resume: () => turn('resumed'),
    watch: (changed: (state: LifecycleState) => void, signal: AbortSignal) => listeners.add(changed, signal),
  }
  const turn = (state: LifecycleState) => {
    lifecycle.current = state
    listeners.tell(state)
  }
  return lifecycle
}
