import { type ComponentType, createContext, memo, type ReactNode, useContext, useEffect } from 'react'
import { useNotifier, useWatch } from '../state'
import { ErrorBoundary } from './ErrorBoundary'
import { focusPage, rememberFocus } from './focus'
import { type Page, pageStackProvider } from './page-stack'
import styles from './pages.module.css'

const OnTop = createContext(true)

/** False while another page covers this one: release the camera and the card reader then. */
export const useIsOnTop = () => useContext(OnTop)

/** Lets a page answer the back gesture itself; true means that it stays open. */
export function useBackHandler(handler: () => boolean): void {
  const stack = useNotifier(pageStackProvider)
  const onTop = useIsOnTop()
  useEffect(() => (onTop ? stack.onBack(handler) : undefined), [stack, onTop, handler])
}

interface PageStackViewProps {
  /** The frame around the pages; it shows its navigation only while `path` is given. */
  Frame: ComponentType<{ path: string | null; children: ReactNode }>
}

export function PageStackView({ Frame }: PageStackViewProps) {
  const { pages } = useWatch(pageStackProvider)
  const top = pages.at(-1)
  return (
    <Frame path={top?.inShell ? top.path : null}>
      {pages.map(page => (
        <PageLayer key={page.key} page={page} onTop={page === top} />
      ))}
    </Frame>
  )
}

const PageLayer = memo(function PageLayer({ page, onTop }: { page: Page; onTop: boolean }) {
  const stack = useNotifier(pageStackProvider)
  return (
    <OnTop value={onTop}>
      <div ref={rememberFocus} data-page className={styles.page} hidden={!onTop} inert={!onTop}>
        <ErrorBoundary close={page.inShell ? undefined : () => stack.popOrGo()}>
          {page.content}
          {onTop && <Arrival />}
        </ErrorBoundary>
      </div>
    </OnTop>
  )
})

/** Its effect waits for the page's content, which shares its `Suspense`. */
function Arrival() {
  useEffect(focusPage, [])
  return null
}
