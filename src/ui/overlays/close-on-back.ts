import { useEffect, useEffectEvent } from 'react'
import { type PageStack, pageStackProvider } from '../pages'
import { useNotifier } from '../state'

/** Lets the back gesture and the Escape key close something that lies over the page, until it is `closed`. */
export function closeOnBack(stack: PageStack, close: () => void, closed: AbortSignal): void {
  const forget = stack.onBack(() => {
    close()
    return true
  })
  closed.addEventListener('abort', forget)
  if (typeof CloseWatcher !== 'undefined') new CloseWatcher({ signal: closed }).onclose = close
}

/** The same for a drawer or a menu that a screen keeps itself. */
export function useCloseOnBack(isOpen: boolean, close: () => void): void {
  const stack = useNotifier(pageStackProvider)
  const closeNow = useEffectEvent(close)
  useEffect(() => {
    if (!isOpen) return
    const closed = new AbortController()
    closeOnBack(stack, () => closeNow(), closed.signal)
    return () => closed.abort()
  }, [isOpen, stack])
}
