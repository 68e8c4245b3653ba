import {
  type Atom,
  atom,
  createStore,
  type Getter,
  type PrimitiveAtom,
  type WritableAtom,
} from 'jotai/vanilla'

type Store = ReturnType<typeof createStore>

/** Holds every provider's value. One lives in the page, one in the service worker, one in each test. */
export interface Container extends Store {
  /** Ends every notifier's background work; for tests and for the service worker's short life. */
  dispose(): void
  readonly disposed: AbortSignal
}

export type Watch = Getter
type Build<T> = (watch: Watch, container: Container) => T

export interface Provider<T> extends Atom<T> {
  /** Replaces the way this provider builds its value in one container. */
  overrideWith(build: Build<T>): Override
}

export interface Override {
  readonly provider: object
  readonly build: Build<unknown>
}

const containerAtom = atom<Container | null>(null) as PrimitiveAtom<Container | null>
const overridesAtom = atom(new Map<object, Build<unknown>>())

export function createContainer(...overrides: Override[]): Container {
  const store = createStore()
  const ending = new AbortController()
  const container: Container = Object.assign(store, {
    disposed: ending.signal,
    dispose: () => ending.abort(),
  })
  store.set(overridesAtom, new Map(overrides.map(each => [each.provider, each.build])))
  store.set(containerAtom, container)
  return container
}

/** A value that the container builds at its first reading, and anew when something that it watched changes. */
export function provider<T>(build: Build<T>): Provider<T> {
  const value: Atom<T> = atom(get => {
    const container = get(containerAtom)
    if (!container) throw new Error('Providers are read through a container made by createContainer().')
    const used = (get(overridesAtom).get(value) as Build<T> | undefined) ?? build
    return used(get, container)
  })
  return Object.assign(value, {
    overrideWith: (other: Build<T>): Override => ({ provider: value, build: other }),
  })
}

/**
 * Owns one immutable state. Its operations change the state; what `start` begins runs only while somebody
 * watches the state, and ends when nobody does, when the notifier is replaced, or with the container.
 */
export abstract class Notifier<S> {
  readonly stateAtom: WritableAtom<S, [S], void>
  protected readonly container: Container

  constructor(container: Container, initial: S) {
    this.container = container
    const state = atom(initial) as PrimitiveAtom<S>
    state.onMount = () => {
      const watching = new AbortController()
      const stop = () => watching.abort()
      container.disposed.addEventListener('abort', stop, { signal: watching.signal })
      this.start(watching.signal)
      return stop
    }
    this.stateAtom = state as WritableAtom<S, [S], void>
  }

  get state(): S {
    return this.container.get(this.stateAtom)
  }

  protected set state(next: S) {
    this.container.set(this.stateAtom, next)
  }

  protected patch(change: Partial<S>): void {
    this.state = { ...this.state, ...change }
  }

  /** Begins timers and subscriptions; each of them ends with `watching`. */
  protected start(_watching: AbortSignal): void {}
}

type StateOf<N> = N extends Notifier<infer S> ? S : never

export interface NotifierProvider<N extends Notifier<unknown>> extends Atom<StateOf<N>> {
  readonly notifier: Provider<N>
}

/** Reading the provider gives the state, reading its `notifier` gives the operations. */
// biome-ignore lint/suspicious/noExplicitAny: a notifier's state type is invariant, so only `any` accepts them all
export function notifierProvider<N extends Notifier<any>>(build: Build<N>): NotifierProvider<N> {
  const notifier = provider(build)
  const state = atom(get => get(get(notifier).stateAtom) as StateOf<N>)
  return Object.assign(state, { notifier })
}
