import type { ComponentProps } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { arrivalOf } from '@/core/sync/arrival'
import { syncServiceProvider } from '@/core/sync/service'
import { useNotifier, useWatch } from '../state'
import { ListContent } from './ListContent'

interface SyncedContentProps extends ComponentProps<typeof ListContent> {
  /** The modules of the synchronisation whose records the list shows. */
  modules: readonly string[]
}

/** Whether these modules have ever arrived for the signed-in person, are on their way, or could not come. */
export const useArrival = (modules: readonly string[]) => arrivalOf(useWatch(syncServiceProvider), modules)

/**
 * `ListContent` for records that the synchronisation brings. Before they have arrived once, an empty list says that
 * they are coming, or could not come, and never that there are none.
 */
export function SyncedContent({ modules, ...list }: SyncedContentProps) {
  const dashboard = useNotifier(dashboardProvider)
  const arrival = useArrival(modules)
  if (list.failure || arrival === 'arrived') return <ListContent {...list} />
  return (
    <ListContent
      {...list}
      isLoading={list.isLoading || arrival === 'coming'}
      failure={arrival === 'failed' && 'Data ini belum diterima dari server. Periksa koneksi internet Anda.'}
      onRetry={() => void dashboard.syncNow()}
    />
  )
}
