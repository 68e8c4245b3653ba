import { type ComponentProps, useEffect, useEffectEvent, useRef } from 'react'
import { PagingFooter } from './PagingFooter'

interface ListEndProps extends ComponentProps<typeof PagingFooter> {
  /** False where only a tap goes on. */
  isAutomatic?: boolean
}

/** The end of a list that comes in pages. Whoever comes near it gets more. */
export function ListEnd({ isAutomatic = true, ...footer }: ListEndProps) {
  const { shownCount, hasMore, isLoadingMore, hasFailed, onLoadMore } = footer
  const end = useRef<HTMLDivElement>(null)
  const isWatched = isAutomatic && hasMore && !isLoadingMore && !hasFailed
  const loadMore = useEffectEvent(onLoadMore)

  // Watched anew after each page: a short one may leave the end where it is.
  useEffect(() => {
    if (!isWatched || !end.current) return
    const observer = new IntersectionObserver(
      entries => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) loadMore()
      },
      // Not to the sides: a list may lie beside the one that is seen.
      { scrollMargin: '200px 0px' },
    )
    observer.observe(end.current)
    return () => observer.disconnect()
  }, [isWatched, shownCount])

  return (
    <div ref={end}>
      <PagingFooter {...footer} />
    </div>
  )
}
