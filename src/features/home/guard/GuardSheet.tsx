import type { ReactNode } from 'react'
import { type DashboardState, dashboardProvider } from '@/core/dashboard'
import type { Container } from '@/core/state'
import { SyncedContent } from '@/ui/lists'
import { overlaysProvider, SheetTitle } from '@/ui/overlays'
import { useNotifier, useWatch } from '@/ui/state'
import { EmptySection } from '../Section'
import styles from './sheets.module.css'

interface GuardSheetProps {
  title: string
  /** The home screen's state when somebody opens the sheet. */
  opened: DashboardState
  modules: readonly string[]
  count: (state: DashboardState) => number
  empty: string
  list: (state: DashboardState, close: () => void) => ReactNode
}

/**
 * Opens a list over the home screen. The list does not change while it is open, unless it was empty: then it shows
 * the entries once they arrive.
 */
export function showGuardSheet(container: Container, sheet: GuardSheetProps): void {
  void container
    .get(overlaysProvider.notifier)
    .sheet(close => <GuardSheet {...sheet} close={close} />, { label: sheet.title })
}

function GuardSheet(props: GuardSheetProps & { close: () => void }) {
  const { title, opened, modules, count, empty, list, close } = props
  const dashboard = useNotifier(dashboardProvider)
  const now = useWatch(dashboardProvider)
  const shown = count(opened) > 0 ? opened : now
  return (
    <>
      <SheetTitle title={title} onClose={close} />
      <div className={styles.content}>
        <SyncedContent
          modules={modules}
          count={count(shown)}
          isLoading={now.isLoading}
          failure={shown === now && now.hasLoadFailed && 'Jadwal di perangkat ini tidak dapat dibuka.'}
          onRetry={() => void dashboard.loadDashboard()}
          empty={<EmptySection>{empty}</EmptySection>}
        >
          {list(shown, close)}
        </SyncedContent>
      </div>
    </>
  )
}
