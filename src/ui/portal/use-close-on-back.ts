import { useEffect, useEffectEvent } from 'react'
import { pageStackProvider } from '../pages'
import { useNotifier } from '../state'

/** Lets the back gesture close something that lies over the page. */
export function useCloseOnBack(isOpen: boolean, close: () => void): void {
  const stack = useNotifier(pageStackProvider)
  const closeNow = useEffectEvent(close)
  useEffect(() => {
    if (!isOpen) return
    const closed = new AbortController()
    const forget = stack.onBack(() => {
      closeNow()
      return true
    })
    closed.signal.addEventListener('abort', forget)
    if (typeof CloseWatcher !== 'undefined')
      new CloseWatcher({ signal: closed.signal }).onclose = () => closeNow()
    return () => closed.abort()
  }, [isOpen, stack])
}
