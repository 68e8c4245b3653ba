import { useEffect, useState } from 'react'

/** Longer than the pause between the two taps of somebody who taps twice. */
const SETTLING_MS = 350

/**
 * False for a moment after the content has appeared. Keep it `inert` until then, because the second tap of a double
 * tap could still reach it.
 */
export function useIsSettled(): boolean {
  const [isSettled, setSettled] = useState(false)
  useEffect(() => {
    const settling = setTimeout(() => setSettled(true), SETTLING_MS)
    return () => clearTimeout(settling)
  }, [])
  return isSettled
}
