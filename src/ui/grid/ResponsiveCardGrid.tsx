import type { ReactNode, Ref } from 'react'
import styles from './grid.module.css'
import { LazyCard } from './LazyCard'

interface ResponsiveCardGridProps {
  itemCount: number
  /** Builds one card; a scrolling grid asks only for those near the visible part. */
  itemBuilder: (index: number) => ReactNode
  /** A list that scrolls by itself and fills the height it is given; otherwise part of a page that scrolls. */
  scrollable: boolean
  /** The element that scrolls. */
  scrollController?: Ref<HTMLDivElement>
  footer?: ReactNode
}

/** Cards in one, two or three equal columns, as the width allows. */
export function ResponsiveCardGrid(props: ResponsiveCardGridProps) {
  const { itemCount, itemBuilder, scrollable, scrollController, footer } = props
  const indexes = Array.from({ length: itemCount }, (_, index) => index)
  const cards = (
    <div className={styles.cards}>
      {indexes.map(index =>
        scrollable ? (
          <LazyCard key={index} index={index} itemBuilder={itemBuilder} />
        ) : (
          <div key={index}>{itemBuilder(index)}</div>
        ),
      )}
      {footer != null && <div className={styles.footer}>{footer}</div>}
    </div>
  )
  if (!scrollable) return <div className={styles.plain}>{cards}</div>
  return (
    <div className={styles.scrolling}>
      <div className={styles.scroller} ref={scrollController}>
        {cards}
      </div>
    </div>
  )
}
