import { dashboardProvider } from '@/core/dashboard'
import { notificationStoreProvider } from '@/core/notifications'
import { ACTIVITIES } from '@/core/sync/arrival'
import { SyncedContent } from '@/ui/lists'
import { useMayOpen } from '@/ui/open-page'
import { pageStackProvider } from '@/ui/pages'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import { ActivityFeedItem } from '../activity/ActivityFeedItem'
import { EmptySection, Section } from '../Section'
import { TodayActivityList } from './TodayActivityList'

const FEED_LENGTH = 5

/** Today's activities at the school, and the person's latest notifications. */
export function StaffToday() {
  return (
    <>
      <ActivitiesOfToday />
      <RecentActivity />
    </>
  )
}

function ActivitiesOfToday() {
  const stack = useNotifier(pageStackProvider)
  const dashboard = useNotifier(dashboardProvider)
  const todayActivities = usePart(dashboardProvider, state => state.todayActivities)
  const hasLoadFailed = usePart(dashboardProvider, state => state.hasLoadFailed)
  const isLoading = usePart(dashboardProvider, state => state.isLoading)
  const maySeeSchedule = useMayOpen()('/kegiatan')
  const openSchedule = maySeeSchedule ? () => void stack.push('/kegiatan') : undefined
  return (
    <Section title="Jadwal Hari Ini" onSeeAll={openSchedule}>
      <SyncedContent
        modules={[ACTIVITIES]}
        count={todayActivities.length}
        isLoading={isLoading}
        failure={hasLoadFailed && 'Jadwal di perangkat ini tidak dapat dibuka.'}
        onRetry={() => void dashboard.loadDashboard()}
        empty={<EmptySection>Tidak ada jadwal kegiatan santri hari ini.</EmptySection>}
        rows={1}
      >
        <TodayActivityList activities={todayActivities} onOpen={openSchedule} />
      </SyncedContent>
    </Section>
  )
}

function RecentActivity() {
  const { notifications, isLoading, hasLoadFailed } = useWatch(notificationStoreProvider)
  const store = useNotifier(notificationStoreProvider)
  const shown = notifications.slice(0, FEED_LENGTH)
  return (
    <Section title="Aktivitas Terkini">
      <SyncedContent
        modules={['notifications']}
        count={shown.length}
        isLoading={isLoading}
        failure={hasLoadFailed && 'Pemberitahuan di perangkat ini tidak dapat dibuka.'}
        onRetry={() => store.reload()}
        empty={<EmptySection>Belum ada aktivitas baru.</EmptySection>}
        rows={1}
      >
        {shown.map((notification, position) => (
          <ActivityFeedItem
            key={notification.serverId}
            notification={notification}
            position={position}
            count={shown.length}
          />
        ))}
      </SyncedContent>
    </Section>
  )
}
