import GroupOffIcon from '@mui/icons-material/GroupOffOutlined'
import SyncIcon from '@mui/icons-material/Sync'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useDeferredValue } from 'react'
import { dashboardProvider } from '@/core/dashboard'
import { CardList, ListMessage, SyncedContent } from '@/ui/lists'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import { allStudentsProvider, directoryProvider, filteredStudentsProvider } from './directory'
import styles from './directory.module.css'
import { FilterRow } from './FilterRow'
import { ACTIVE, hasActiveDirectoryFilters } from './filter'
import { MoreWhenNear } from './MoreWhenNear'
import { StudentRow } from './StudentRow'

/** Every student that this device knows, also without a network. */
export function DataSantriScreen() {
  const dashboard = useNotifier(dashboardProvider)
  const isSyncing = usePart(dashboardProvider, state => state.isSyncing)
  const students = useNotifier(allStudentsProvider)

  const refreshDirectory = async () => {
    await dashboard.syncNow()
    await students.reload()
  }

  return (
    <>
      <ScreenBar title="Data Santri">
        {isSyncing ? (
          <CircularProgress size={22} className={styles.syncing} aria-label="Sinkronisasi berjalan" />
        ) : (
          <Tooltip title="Sinkronisasi Data">
            <IconButton onClick={() => void refreshDirectory()}>
              <SyncIcon />
            </IconButton>
          </Tooltip>
        )}
      </ScreenBar>
      <PullToRefresh onRefresh={refreshDirectory}>
        <ScreenContent>
          <Search />
          <Students />
        </ScreenContent>
      </PullToRefresh>
    </>
  )
}

function Search() {
  const search = usePart(directoryProvider, state => state.search)
  const directory = useNotifier(directoryProvider)
  return (
    <SearchField
      label="Cari nama atau nomor induk (NIS)"
      text={search}
      onText={next => directory.filterBy({ search: next })}
    />
  )
}

function Students() {
  const { value, isLoading, failure } = useWatch(allStudentsProvider)
  const students = useNotifier(allStudentsProvider)
  return (
    <SyncedContent
      modules={['students']}
      count={value?.length ?? 0}
      isLoading={isLoading}
      failure={failure && 'Data santri di perangkat ini tidak dapat dibuka.'}
      onRetry={() => void students.reload()}
      empty={<ListMessage icon={<GroupOffIcon />} title="Belum Ada Data Santri" />}
    >
      <Found />
    </SyncedContent>
  )
}

/** Mounted only once there are students. Otherwise the deferred list would still be empty for a moment. */
function Found() {
  // Deferred, so that typed letters appear without waiting for the rows.
  const filtered = useDeferredValue(useWatch(filteredStudentsProvider))
  const { visibleCount, selectedStatus } = useWatch(directoryProvider)
  const directory = useNotifier(directoryProvider)
  return (
    <>
      <p className={styles.total} role="status">
        Total {filtered.length} santri{selectedStatus && ` (${selectedStatus})`}
      </p>
      <FilterRow />
      {filtered.length === 0 && <NobodyFound />}
      <CardList label="Daftar santri">
        {filtered.slice(0, visibleCount).map(student => (
          <StudentRow key={student.id} student={student} />
        ))}
      </CardList>
      {visibleCount < filtered.length && (
        <MoreWhenNear key={visibleCount} onNear={() => directory.showMore()} />
      )}
    </>
  )
}

function NobodyFound() {
  const filter = useWatch(directoryProvider)
  const directory = useNotifier(directoryProvider)
  const { search, selectedStatus } = filter
  return (
    <div>
      <ListMessage
        icon={<GroupOffIcon />}
        title="Santri Tidak Ditemukan"
        message="Cobalah mengganti kata kunci pencarian atau bersihkan filter yang aktif."
      />
      {(search || hasActiveDirectoryFilters(filter)) && (
        <div className={styles.ways}>
          {search && selectedStatus === ACTIVE && (
            <Button variant="contained" onClick={() => directory.filterBy({ selectedStatus: null })}>
              Cari di Semua Status
            </Button>
          )}
          <Button
            variant="outlined"
            onClick={() => {
              directory.resetFilters()
              directory.filterBy({ search: '' })
            }}
          >
            Reset Semua Pencarian
          </Button>
        </div>
      )}
    </div>
  )
}
