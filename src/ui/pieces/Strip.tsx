import { Children, type ReactNode, type RefObject, useEffect, useRef } from 'react'
import styles from './strip.module.css'

interface StripProps {
  ref?: RefObject<HTMLUListElement | null>
  children: ReactNode
  label?: string
  /** The index of the first child in view. Those before it are scrolled out of sight. */
  startAt?: number
}

/** Chips or cards in one row that scrolls sideways. */
export function Strip({ ref, children, label, startAt = 0 }: StripProps) {
  const own = useRef<HTMLUListElement>(null)
  const list = ref ?? own
  useEffect(() => {
    const strip = list.current
    if (!strip) return
    // On a hidden page the children have no position. The observer reports at once, or when the page is shown.
    const sight = new ResizeObserver(() => {
      if (strip.clientWidth === 0) return
      sight.disconnect()
      const [first, start] = [strip.children[0], strip.children[startAt]]
      if (first && start) {
        strip.scrollLeft = start.getBoundingClientRect().left - first.getBoundingClientRect().left
      }
    })
    sight.observe(strip)
    return () => sight.disconnect()
  }, [list, startAt])
  return (
    <ul ref={list} className={styles.strip} aria-label={label} data-sideways>
      {Children.map(children, child => child && <li>{child}</li>)}
    </ul>
  )
}
