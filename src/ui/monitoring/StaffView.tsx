import ExpandMoreIcon from '@mui/icons-material/ExpandMore'
import {
  CenteredContent,
  keysOf,
  ListContent,
  ListMessage,
  MonitoringEmptyState,
  RefreshFailure,
  ResponsiveCardGrid,
} from '../lists'
import { countActiveFilters, MonitoringFilterBar } from '../monitoring-filter'
import { PullToRefresh } from '../pull-to-refresh'
import { ScreenContent } from '../screen'
import { useNotifier, usePart, useWatch } from '../state'
import { filterChoicesProvider } from './filter-choices'
import type { MonitoringKind } from './kind'
import { MoreRecords } from './MoreRecords'
import type { monitoringList } from './monitoring-list'
import { RecordCount } from './pieces'

type List<R> = ReturnType<typeof monitoringList<R>>

export interface Identified {
  readonly id: unknown
}

export function StaffCount<R>({ list }: { list: List<R> }) {
  const count = usePart(list, each => (each.allItems ? each.total || each.filteredItems.length : undefined))
  return <RecordCount count={count} />
}

/** All students' records, below the filter. */
export function StaffView<R extends Identified>({ list, kind }: { list: List<R>; kind: MonitoringKind<R> }) {
  const { staff, accentColor } = kind
  const { Card, Summary } = staff
  const state = useWatch(list)
  const operations = useNotifier(list)
  const choices = useWatch(filterChoicesProvider).value
  const { visibleItems, isLoading, more } = state
  const keys = keysOf(visibleItems, ({ id }) => id)
  const reload = () => operations.reload()
  return (
    <PullToRefresh onRefresh={reload}>
      <MonitoringFilterBar
        filter={state.filter}
        onChanged={filter => operations.applyMonitoringFilter(filter)}
        kamarOptions={choices?.kamarOptions ?? []}
        kelasOptions={choices?.kelasOptions ?? []}
        {...staff.filters}
        accentColor={accentColor}
      />
      {state.offline && (
        <CenteredContent padding="0 var(--page-side)">
          <RefreshFailure message={staff.offlineText} onRetry={reload} />
        </CenteredContent>
      )}
      <ScreenContent>
        {Summary && <Summary summary={state.allItems && state.summary} />}
        <ListContent
          count={visibleItems.length}
          isLoading={isLoading || more === 'loading'}
          failure={state.failure}
          onRetry={reload}
          accentColor={accentColor}
          empty={<Nothing list={list} kind={kind} />}
        >
          <ResponsiveCardGrid label={staff.title}>
            {visibleItems.map((record, index) => (
              <Card key={keys[index]} record={record} />
            ))}
          </ResponsiveCardGrid>
          <MoreRecords list={list} accentColor={accentColor} />
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}

function Nothing<R>({ list, kind: { staff, accentColor } }: { list: List<R>; kind: MonitoringKind<R> }) {
  const { filter, isPartial, more } = useWatch(list)
  const operations = useNotifier(list)
  const { noMatch, ...empty } = staff.empty
  if (isPartial) {
    return (
      <ListMessage
        icon={empty.icon}
        title="Belum Ada yang Cocok"
        message={
          more === 'failed' ? 'Data selanjutnya belum dapat dimuat.' : 'Masih ada data yang belum dimuat.'
        }
        action={{
          label: 'Muat Lebih Banyak',
          icon: <ExpandMoreIcon />,
          run: () => void operations.loadMoreMonitoring(),
        }}
        accentColor={accentColor}
      />
    )
  }
  const isNarrowed = countActiveFilters(filter) > 0
  return (
    <MonitoringEmptyState
      {...empty}
      message={
        isNarrowed
          ? (noMatch ?? 'Tidak ditemukan data yang cocok dengan filter yang dipilih.')
          : empty.message
      }
      onRetry={() => void operations.reload()}
      accentColor={accentColor}
    />
  )
}
