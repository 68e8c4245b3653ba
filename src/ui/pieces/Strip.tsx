import { Children, type ReactNode, useEffect, useRef } from 'react'
import styles from './strip.module.css'

interface StripProps {
  children: ReactNode
  label?: string
  /** The position of the first one to be seen; what lies before it is out of the way at the left. */
  startAt?: number
}

/** Chips or cards in one row that scrolls sideways. */
export function Strip({ children, label, startAt = 0 }: StripProps) {
  const list = useRef<HTMLUListElement>(null)
  useEffect(() => {
    const items = list.current?.children
    const [first, start] = [items?.[0], items?.[startAt]]
    if (!list.current || !first || !start) return
    list.current.scrollLeft = start.getBoundingClientRect().left - first.getBoundingClientRect().left
  }, [startAt])
  return (
    <ul ref={list} className={styles.strip} aria-label={label}>
      {Children.map(children, child => child && <li>{child}</li>)}
    </ul>
  )
}
