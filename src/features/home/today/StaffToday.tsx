import { dashboardProvider } from '@/core/dashboard'
import { notificationStoreProvider } from '@/core/notifications'
import { LoadFailure } from '@/ui/lists'
import { pageStackProvider, routeTableProvider } from '@/ui/pages'
import { useNotifier, useWatch } from '@/ui/state'
import { places } from '../places'
import { EmptySection, Section } from './Section'
import { TodayActivityList } from './TodayActivityList'

const FEED_LENGTH = 5

/** What runs at the school today, and what the person was last told. */
export function StaffToday() {
  return (
    <>
      <ActivitiesOfToday />
      {places.ActivityFeedItem && <RecentActivity Item={places.ActivityFeedItem} />}
    </>
  )
}

function ActivitiesOfToday() {
  const stack = useNotifier(pageStackProvider)
  const dashboard = useNotifier(dashboardProvider)
  const { todayActivities, hasLoadFailed, isLoading } = useWatch(dashboardProvider)
  // Watched with the menus, which decide who may open the schedule.
  const maySeeSchedule = useWatch(routeTableProvider).allows('/kegiatan')
  const openSchedule = maySeeSchedule ? () => void stack.push('/kegiatan') : undefined
  return (
    <Section title="Jadwal Hari Ini" onSeeAll={openSchedule}>
      {todayActivities.length > 0 ? (
        <TodayActivityList activities={todayActivities} onOpen={openSchedule} />
      ) : hasLoadFailed ? (
        <LoadFailure
          message="Jadwal di perangkat ini tidak terbaca."
          onRetry={() => void dashboard.loadDashboard()}
        />
      ) : (
        <EmptySection>{isLoading ? '' : 'Tidak ada jadwal kegiatan santri hari ini.'}</EmptySection>
      )}
    </Section>
  )
}

function RecentActivity({ Item }: { Item: NonNullable<typeof places.ActivityFeedItem> }) {
  const { notifications, isLoading, hasLoadFailed } = useWatch(notificationStoreProvider)
  const store = useNotifier(notificationStoreProvider)
  const shown = notifications.slice(0, FEED_LENGTH)
  return (
    <Section title="Aktivitas Terkini">
      {shown.map((notification, position) => (
        <Item
          key={notification.serverId}
          notification={notification}
          position={position}
          count={shown.length}
        />
      ))}
      {shown.length === 0 && hasLoadFailed && (
        <LoadFailure message="Pemberitahuan di perangkat ini tidak terbaca." onRetry={() => store.reload()} />
      )}
      {shown.length === 0 && !hasLoadFailed && (
        <EmptySection>{isLoading ? '' : 'Belum ada aktivitas baru.'}</EmptySection>
      )}
    </Section>
  )
}
