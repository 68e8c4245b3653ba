import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { type ReactElement, type ReactNode, useEffect, useId, useLayoutEffect, useRef } from 'react'
import { focusPage } from '../pages'
import styles from './tab-pages.module.css'

export interface TabPage<T extends string> {
  readonly tab: T
  readonly label: string
  readonly icon: ReactElement
  readonly content: ReactNode
}

interface TabPagesProps<T extends string> {
  pages: readonly TabPage<T>[]
  tab: T
  onTab: (tab: T) => void
  /** What holds the pages: "div" where they are only a part of the screen's main content. */
  as?: 'main' | 'div'
}

/** Pages side by side, changed by a tap on their tab or by swiping. */
export function TabPages<T extends string>({ pages, tab, onTab, as: Pages = 'main' }: TabPagesProps<T>) {
  const id = useId()
  const area = useRef<HTMLDivElement>(null)
  const chosen = pages.findIndex(page => page.tab === tab)

  // Scrolls before the browser draws. Otherwise a late scroll event of the previous page could undo a quick second
  // choice. Scrolls again when the size changes: after a turn of the phone, or when the page is shown again.
  useLayoutEffect(() => {
    const shown = area.current
    if (!shown) return
    const place = () => {
      if (pageAt(shown) !== chosen) shown.scrollLeft = chosen * shown.clientWidth
    }
    place()
    const sizes = new ResizeObserver(place)
    sizes.observe(shown)
    return () => sizes.disconnect()
  }, [chosen])

  // A form that switches to another tab when it is sent takes the focus with it out of reach.
  useEffect(focusPage, [chosen])

  return (
    <>
      <Tabs
        value={tab}
        variant="scrollable"
        scrollButtons={false}
        className={styles.tabs}
        onChange={({ currentTarget }, next: T) => {
          onTab(next)
          // Where large text makes the screen scroll, the page below the tab could lie out of sight.
          currentTarget.scrollIntoView({ inline: 'nearest' })
        }}
      >
        {pages.map(page => (
          <Tab
            key={page.tab}
            value={page.tab}
            label={page.label}
            icon={page.icon}
            iconPosition="start"
            id={id + page.tab}
            aria-controls={`${id}${page.tab}-page`}
          />
        ))}
      </Tabs>
      <Pages
        ref={area}
        className={styles.pages}
        onScroll={event => {
          const seen = pages[pageAt(event.currentTarget)]
          if (seen) onTab(seen.tab)
        }}
      >
        {pages.map(page => (
          <div
            key={page.tab}
            id={`${id}${page.tab}-page`}
            className={styles.page}
            role="tabpanel"
            aria-labelledby={id + page.tab}
            inert={page.tab !== tab}
          >
            {page.content}
          </div>
        ))}
      </Pages>
    </>
  )
}

/** The index of the page that fills most of the area; NaN while the area is hidden. */
const pageAt = ({ scrollLeft, clientWidth }: HTMLElement) => Math.round(scrollLeft / clientWidth)
