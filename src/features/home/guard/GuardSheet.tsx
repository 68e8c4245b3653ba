import type { ReactNode } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { ListContent } from '@/ui/lists'
import { SheetTitle } from '@/ui/overlays'
import { useNotifier } from '@/ui/state'
import { EmptySection } from '../today/Section'
import styles from './sheets.module.css'

interface GuardSheetProps {
  title: string
  close: () => void
  /** How many entries there are to show. */
  count: number
  hasLoadFailed: boolean
  empty: string
  children: ReactNode
}

/** A list over the home screen, as it was when somebody opened it. */
export function GuardSheet({ title, close, count, hasLoadFailed, empty, children }: GuardSheetProps) {
  const dashboard = useNotifier(dashboardProvider)
  const retry = () => {
    close()
    void dashboard.loadDashboard()
  }
  return (
    <>
      <SheetTitle title={title} onClose={close} />
      <div className={styles.content}>
        <ListContent
          count={count}
          isLoading={false}
          failure={hasLoadFailed}
          onRetry={retry}
          empty={<EmptySection>{empty}</EmptySection>}
        >
          {children}
        </ListContent>
      </div>
    </>
  )
}
