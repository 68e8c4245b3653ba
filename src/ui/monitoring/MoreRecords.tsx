import { useEffect, useEffectEvent, useRef } from 'react'
import { PagingFooter } from '../lists'
import { useNotifier, useWatch } from '../state'
import type { monitoringList } from './monitoring-list'

interface MoreRecordsProps<R> {
  list: ReturnType<typeof monitoringList<R>>
  accentColor?: string
}

/** The end of the list. Whoever comes near it gets more. */
export function MoreRecords<R>({ list, accentColor }: MoreRecordsProps<R>) {
  const { visibleItems, filteredItems, isPartial, total, more } = useWatch(list)
  const operations = useNotifier(list)
  const end = useRef<HTMLDivElement>(null)
  const shownCount = visibleItems.length
  const hasMore = shownCount < filteredItems.length || isPartial
  const isAutomatic = hasMore && more === 'ready'
  const loadMore = useEffectEvent(() => void operations.loadMoreMonitoring())

  // Watched anew after each page: a short one may leave the end where it is.
  useEffect(() => {
    if (!isAutomatic || !end.current) return
    const observer = new IntersectionObserver(
      entries => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) loadMore()
      },
      { scrollMargin: '200px' },
    )
    observer.observe(end.current)
    return () => observer.disconnect()
  }, [isAutomatic, shownCount])

  return (
    <div ref={end}>
      <PagingFooter
        shownCount={shownCount}
        totalCount={total ?? filteredItems.length}
        hasMore={hasMore}
        isLoadingMore={more === 'loading'}
        hasFailed={more === 'failed'}
        onLoadMore={loadMore}
        accentColor={accentColor}
      />
    </div>
  )
}
