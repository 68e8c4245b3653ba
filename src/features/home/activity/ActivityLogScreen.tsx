import ArrowBackIcon from '@mui/icons-material/ArrowBack'
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { LoadFailure } from '@/ui/lists'
import { pageStackProvider } from '@/ui/pages'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import { ActivityLogEntryCard } from './ActivityLogEntryCard'
import { activityLogProvider } from './activity-log'
import styles from './log.module.css'
import { groupLogEntriesByDay } from './log-entries'

export function ActivityLogScreen() {
  const log = useNotifier(activityLogProvider)
  const stack = useNotifier(pageStackProvider)
  // As a tab it lies at the bottom of the stack.
  const canGoBack = usePart(pageStackProvider, ({ pages }) => pages.length > 1)
  return (
    <div className={styles.screen}>
      <header className={styles.bar}>
        {canGoBack && (
          <Tooltip title="Kembali">
            <IconButton color="primary" onClick={() => stack.back()}>
              <ArrowBackIcon />
            </IconButton>
          </Tooltip>
        )}
        <h1>Log Aktivitas</h1>
      </header>
      <PullToRefresh onRefresh={() => log.loadActivityLog()}>
        <main className={styles.content}>
          <Log />
        </main>
      </PullToRefresh>
    </div>
  )
}

function Log() {
  const { entries, isLoading, hasLoadFailed } = useWatch(activityLogProvider)
  const log = useNotifier(activityLogProvider)
  if (hasLoadFailed) {
    return (
      <LoadFailure
        message="Catatan di perangkat ini tidak terbaca."
        onRetry={() => void log.loadActivityLog()}
      />
    )
  }
  if (entries.length === 0) {
    return isLoading ? (
      <CircularProgress className={styles.middle} aria-label="Memuat log aktivitas" />
    ) : (
      <p className={styles.middle}>Belum ada riwayat aktivitas yang Anda catat.</p>
    )
  }
  return [...groupLogEntriesByDay(entries)].map(([day, ofDay]) => (
    <section key={day} aria-label={day}>
      <h2 className={styles.day}>
        <CalendarIcon />
        {day}
      </h2>
      <ul className={styles.entries}>
        {ofDay.map(entry => (
          <ActivityLogEntryCard key={entry.key} entry={entry} />
        ))}
      </ul>
    </section>
  ))
}
