import { useEffect } from 'react'
import type { CardReaders, CardSource } from '@/core/cards'
import { useIsOnTop } from '../pages'
import { useWatch } from '../state'

/** Lets the readers of this page work while it is on top; tells which of them waits for cards. */
export function useReaders(readers: CardReaders): CardSource | null {
  const isOnTop = useIsOnTop()
  useEffect(() => readers.setCovered(!isOnTop), [readers, isOnTop])
  return useWatch(readers.stateAtom)
}
