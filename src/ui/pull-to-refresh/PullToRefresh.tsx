import RefreshIcon from '@mui/icons-material/Refresh'
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import styles from './pull-to-refresh.module.css'
import { watchPull } from './watch-pull'

interface PullToRefreshProps {
  /** The indicator stays until this has settled, whichever way. */
  onRefresh: () => Promise<unknown>
  children: ReactNode
}

/** A scrolling area that is refreshed by pulling it down at its upper end, or by the button that Tab reaches. */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const area = useRef<HTMLDivElement>(null)
  const [isRefreshing, setRefreshing] = useState(false)

  const refresh = async () => {
    if (isRefreshing) return
    setRefreshing(true)
    await onRefresh().catch(() => {})
    setRefreshing(false)
  }
  const pulled = useEffectEvent(refresh)
  useEffect(() => {
    const ended = new AbortController()
    if (area.current) watchPull(area.current, () => void pulled(), ended.signal)
    return () => ended.abort()
  }, [])

  return (
    <div ref={area} className={styles.area} aria-busy={isRefreshing}>
      <button type="button" className={styles.button} disabled={isRefreshing} onClick={refresh}>
        Muat ulang
      </button>
      <span className={styles.indicator} data-refreshing={isRefreshing} aria-hidden>
        <RefreshIcon />
      </span>
      {children}
    </div>
  )
}
