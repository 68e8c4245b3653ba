import { type ComponentProps, useEffect, useEffectEvent, useRef } from 'react'
import { PagingFooter } from './PagingFooter'

interface ListEndProps extends ComponentProps<typeof PagingFooter> {
  /** False where only a tap loads more. */
  isAutomatic?: boolean
}

/** The end of a list that loads page by page. Scrolling near it loads the next page. */
export function ListEnd({ isAutomatic = true, ...footer }: ListEndProps) {
  const { shownCount, hasMore, isLoadingMore, hasFailed, onLoadMore } = footer
  const end = useRef<HTMLDivElement>(null)
  const isWatched = isAutomatic && hasMore && !isLoadingMore && !hasFailed
  const loadMore = useEffectEvent(onLoadMore)

  // A short page may leave the end in view, which an observer reports only once. So each page starts a new observer.
  useEffect(() => {
    if (!isWatched || !end.current) return
    const observer = new IntersectionObserver(
      entries => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) loadMore()
      },
      // No margin at the sides: the list on a neighbouring tab must not load yet.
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
