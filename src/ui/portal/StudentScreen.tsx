import PersonIcon from '@mui/icons-material/PersonOutlined'
import type { ReactNode } from 'react'
import { type SantriProfileBundle, santriProfileBundleProvider } from '@/core/portal'
import { ListContent, ListMessage } from '../lists'
import { PullToRefresh } from '../pull-to-refresh'
import { ScreenBar, ScreenContent } from '../screen'
import { useNotifier, useWatch } from '../state'
import { MissingChildHeader, RefreshProgress } from './StudentHeader'

interface StudentScreenProps {
  title: string
  /** Shown for an account without a student, unless the school gives a message of its own. */
  missing?: { icon: ReactNode; text: string }
  children: (bundle: SantriProfileBundle) => ReactNode
}

const unknownStudent = { icon: <PersonIcon />, text: 'Data santri belum terhubung.' }

/** What students see of themselves, and guardians of the child whom they have chosen. */
export function StudentScreen({ title, missing = unknownStudent, children }: StudentScreenProps) {
  const { value: bundle, isLoading, failure } = useWatch(santriProfileBundleProvider)
  const bundles = useNotifier(santriProfileBundleProvider)
  return (
    <>
      <ScreenBar title={title} />
      <PullToRefresh onRefresh={() => bundles.reloadProfileBundle()}>
        <ScreenContent>
          <RefreshProgress />
          <MissingChildHeader />
          <ListContent
            count={bundle?.hasData ? 1 : 0}
            isLoading={isLoading}
            failure={failure}
            onRetry={() => bundles.refreshProfileBundle()}
            empty={<ListMessage icon={missing.icon} title={bundle?.message ?? missing.text} />}
          >
            {bundle && children(bundle)}
          </ListContent>
        </ScreenContent>
      </PullToRefresh>
    </>
  )
}
