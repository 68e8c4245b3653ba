import { ListEnd } from '../lists'
import { useNotifier, useWatch } from '../state'
import type { monitoringList } from './monitoring-list'

interface MoreRecordsProps<R> {
  list: ReturnType<typeof monitoringList<R>>
  accentColor?: string
}

export function MoreRecords<R>({ list, accentColor }: MoreRecordsProps<R>) {
  const { visibleItems, filteredItems, isPartial, total, more } = useWatch(list)
  const operations = useNotifier(list)
  return (
    <ListEnd
      shownCount={visibleItems.length}
      totalCount={total ?? filteredItems.length}
      hasMore={visibleItems.length < filteredItems.length || isPartial}
      isLoadingMore={more === 'loading'}
      hasFailed={more === 'failed'}
      isAutomatic={more === 'ready'}
      onLoadMore={() => void operations.loadMoreMonitoring()}
      accentColor={accentColor}
    />
  )
}
