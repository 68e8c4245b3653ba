import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import HistoryIcon from '@mui/icons-material/History'
import { CardList, ListMessage, SyncedContent } from '@/ui/lists'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useNotifier, useWatch } from '@/ui/state'
import { ActivityLogEntryCard } from './ActivityLogEntryCard'
import { activityLogProvider } from './activity-log'
import styles from './log.module.css'
import { groupLogEntriesByDay } from './log-entries'

/** What the person has entered on other devices comes with the synchronisation. */
const downloaded = ['recentAttendances', 'recentPatrols', 'exitPermits', 'guests']

export function ActivityLogScreen() {
  const log = useNotifier(activityLogProvider)
  return (
    <>
      <ScreenBar title="Log Aktivitas" fallback={null} />
      <PullToRefresh onRefresh={() => log.loadActivityLog()}>
        <ScreenContent>
          <Log />
        </ScreenContent>
      </PullToRefresh>
    </>
  )
}

function Log() {
  const { value, isLoading, failure } = useWatch(activityLogProvider)
  const entries = value ?? []
  const log = useNotifier(activityLogProvider)
  return (
    <SyncedContent
      modules={downloaded}
      count={entries.length}
      isLoading={isLoading}
      failure={failure && 'Catatan di perangkat ini tidak dapat dibuka.'}
      onRetry={() => void log.loadActivityLog()}
      empty={<ListMessage icon={<HistoryIcon />} title="Belum ada riwayat aktivitas yang Anda catat." />}
    >
      {[...groupLogEntriesByDay(entries)].map(([day, ofDay]) => (
        <section key={day} aria-label={day}>
          <h2 className={styles.day}>
            <CalendarIcon />
            {day}
          </h2>
          <CardList>
            {ofDay.map(entry => (
              <ActivityLogEntryCard key={entry.key} entry={entry} />
            ))}
          </CardList>
        </section>
      ))}
    </SyncedContent>
  )
}
