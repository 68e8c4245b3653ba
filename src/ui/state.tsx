import { Provider as StoreProvider, useAtomValue, useStore } from 'jotai/react'
import { type Atom, atom } from 'jotai/vanilla'
import { type ReactNode, useMemo } from 'react'
import type { Container, Notifier, NotifierProvider, Provider } from '@/core/state'

export function ContainerScope({ container, children }: { container: Container; children: ReactNode }) {
  return <StoreProvider store={container}>{children}</StoreProvider>
}

export const useContainer = () => useStore() as Container

/** The state of a notifier, or the value of a provider; the screen is drawn anew when it changes. */
export const useWatch = useAtomValue

/** The operations of a notifier. */
// biome-ignore lint/suspicious/noExplicitAny: a notifier's state type is invariant, so only `any` accepts them all
export function useNotifier<N extends Notifier<any>>(of: NotifierProvider<N>): N {
  return useAtomValue(of.notifier as Provider<N>)
}

/** One part of a state. Choose something that stays equal, such as a field, never a new object. */
export function usePart<S, T>(of: Atom<S>, choose: (state: S) => T): T {
  const part = useMemo(() => atom(get => choose(get(of))), [of])
  return useAtomValue(part)
}
