import { type RefObject, useEffect, useRef } from 'react'

/** Tells a handler that has waited whether its dialog is still there. */
export function useIsOpen(): Readonly<RefObject<boolean>> {
  const isOpen = useRef(true)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return isOpen
}
