import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { formatWib, toWib } from '@/core/time'
import { pickDate } from '@/ui/date-range'
import { CardList, keysOf, ListContent, MonitoringEmptyState, PagingFooter } from '@/ui/lists'
import { ChoiceChip, Strip } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useContainer, useNotifier, usePart, useWatch } from '@/ui/state'
import { firstPickableDay, isWithinDateFilter, lastPickableDay } from './days'
import { EnteredExcuseCard } from './EnteredExcuseCard'
import type { ExcuseListProvider, StatusFilter } from './excuse-list'
import styles from './input.module.css'
import type { ExcuseKind } from './kind'

interface ExcuseRecordsProps<F> {
  kind: ExcuseKind<F>
  list: ExcuseListProvider
  isStaff: boolean
  canUpdate: boolean
}

export function ExcuseRecords<F>({ kind, list, isStaff, canUpdate }: ExcuseRecordsProps<F>) {
  const operations = useNotifier(list)
  const { items, isLoading, failure, searchText, dateFilter, visibleCount } = useWatch(list)
  const reload = () => operations.loadExcuseList()
  const filtered = (items ?? []).filter(({ start, end }) => isWithinDateFilter(start, end, dateFilter))
  const visible = filtered.slice(0, visibleCount)
  const keys = keysOf(visible, ({ id }) => id)
  return (
    <PullToRefresh onRefresh={reload}>
      <ScreenContent>
        <div className={styles.filters}>
          <SearchField
            label="Cari nama santri atau NIS..."
            text={searchText}
            isSearching={isLoading && items !== null}
            onText={text => operations.search(text)}
          />
          <FilterChips kind={kind} list={list} />
        </div>
        <ListContent
          count={visible.length}
          isLoading={isLoading}
          failure={failure}
          onRetry={reload}
          accentColor={kind.accent}
          empty={
            <MonitoringEmptyState
              icon={kind.emptyIcon}
              title={`Belum Ada Data ${kind.title}`}
              message="Tarik ke bawah untuk memperbarui data"
              accentColor={kind.accent}
            />
          }
        >
          <CardList label={kind.title}>
            {visible.map((record, index) => (
              <EnteredExcuseCard
                key={keys[index]}
                record={record}
                kind={kind}
                list={list}
                isStaff={isStaff}
                canUpdate={canUpdate}
              />
            ))}
          </CardList>
          <PagingFooter
            shownCount={visible.length}
            totalCount={filtered.length}
            hasMore={visible.length < filtered.length}
            isLoadingMore={false}
            onLoadMore={() => operations.showMore()}
            accentColor={kind.accent}
          />
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}

function FilterChips<F>({ kind, list }: Pick<ExcuseRecordsProps<F>, 'kind' | 'list'>) {
  const operations = useNotifier(list)
  const statusFilter = usePart(list, state => state.statusFilter)
  const statuses: [StatusFilter, string][] = [
    ['ALL', 'Semua'],
    ['AKTIF', kind.ongoing],
    ['SELESAI', 'Selesai'],
  ]
  return (
    <Strip>
      {statuses.map(([value, label]) => (
        <ChoiceChip
          key={value}
          label={label}
          selected={value === statusFilter}
          onClick={() => operations.filterByStatus(value)}
        />
      ))}
      <ExcuseDateFilterChip list={list} accent={kind.accent} />
    </Strip>
  )
}

function ExcuseDateFilterChip({ list, accent }: { list: ExcuseListProvider; accent: string }) {
  const container = useContainer()
  const operations = useNotifier(list)
  const dateFilter = usePart(list, state => state.dateFilter)
  const pickFilterDate = async () => {
    const today = toWib()
    const day = await pickDate(container, {
      title: 'Filter Tanggal',
      first: firstPickableDay,
      last: lastPickableDay(today),
      initial: dateFilter ?? today,
      accent,
    })
    if (day) operations.filterByDate(day)
  }
  return (
    <span className={styles.dateFilter}>
      <ChoiceChip
        label={dateFilter ? formatWib(dateFilter, 'dd MMM') : 'Tanggal'}
        icon={<CalendarIcon />}
        selected={dateFilter !== null}
        onClick={pickFilterDate}
      />
      {dateFilter && (
        <Tooltip title="Reset tanggal" disableInteractive>
          <IconButton onClick={() => operations.filterByDate(null)}>
            <CloseIcon />
          </IconButton>
        </Tooltip>
      )}
    </span>
  )
}
