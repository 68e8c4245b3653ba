import RefreshIcon from '@mui/icons-material/Refresh'
import CircularProgress from '@mui/material/CircularProgress'
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import styles from './pieces.module.css'

/** How far the finger travels, in points, before letting go refreshes. */
const ENOUGH = 120

interface PullToRefreshProps {
  onRefresh: () => Promise<unknown>
  children: ReactNode
}

/** A scrolling area that is refreshed by pulling it down at its upper end. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const area = useRef<HTMLDivElement>(null)
  const [pulled, setPulled] = useState(0)
  const [isRefreshing, setRefreshing] = useState(false)

  const release = useEffectEvent(async (distance: number) => {
    setPulled(0)
    if (distance < ENOUGH || isRefreshing) return
    setRefreshing(true)
    await onRefresh().catch(() => {})
    setRefreshing(false)
  })
  useEffect(() => (area.current ? watchPull(area.current, setPulled, release) : undefined), [])

  const offset = isRefreshing ? ENOUGH : Math.min(pulled, ENOUGH + 20)
  return (
    <div ref={area} className={styles.pullArea}>
      {offset > 0 && (
        <span className={styles.pull} style={{ transform: `translateY(${offset / 2}px)` }}>
          {isRefreshing ? (
            <CircularProgress size={22} aria-label="Memuat ulang" />
          ) : (
            <RefreshIcon style={{ rotate: `${pulled * 2}deg`, opacity: pulled / ENOUGH }} aria-hidden />
          )}
        </span>
      )}
      {children}
    </div>
  )
}

function watchPull(
  element: HTMLElement,
  moved: (distance: number) => void,
  released: (distance: number) => void,
): () => void {
  const ended = new AbortController()
  const { signal } = ended
  let from: number | null = null
  let distance = 0
  const begin = ({ touches }: TouchEvent) => {
    from = element.scrollTop <= 0 ? (touches[0]?.clientY ?? null) : null
    distance = 0
  }
  const move = (event: TouchEvent) => {
    const finger = event.touches[0]
    if (from === null || !finger) return
    const travelled = finger.clientY - from
    // Whoever begins upwards reads on in the list.
    if (distance === 0 && travelled <= 0) {
      from = null
      return
    }
    distance = Math.max(1, travelled)
    event.preventDefault()
    moved(distance)
  }
  const end = () => {
    if (distance > 0) released(distance)
    from = null
    distance = 0
  }
  element.addEventListener('touchstart', begin, { passive: true, signal })
  element.addEventListener('touchmove', move, { passive: false, signal })
  element.addEventListener('touchend', end, { signal })
  element.addEventListener('touchcancel', end, { signal })
  return () => ended.abort()
}
