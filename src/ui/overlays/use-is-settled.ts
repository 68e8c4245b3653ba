import { useEffect, useState } from 'react'

/** Longer than the pause between the two taps of somebody who taps twice. */
const SETTLING_MS = 350

/** False while the second tap on what opened this could still arrive: make it `inert` until then. */
export function useIsSettled(): boolean {
  const [isSettled, setSettled] = useState(false)
  useEffect(() => {
    const settling = setTimeout(() => setSettled(true), SETTLING_MS)
    return () => clearTimeout(settling)
  }, [])
  return isSettled
}
