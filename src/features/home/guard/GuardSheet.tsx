import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import type { ReactNode } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { ListContent } from '@/ui/lists'
import { useNotifier } from '@/ui/state'
import menuStyles from '../menus/menus.module.css'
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
      <div className={menuStyles.sheetTitle}>
        <h2>{title}</h2>
        <IconButton aria-label="Tutup" onClick={close}>
          <CloseIcon />
        </IconButton>
      </div>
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
