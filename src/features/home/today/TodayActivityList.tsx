import { useEffect, useRef, useState } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import { toWib } from '@/core/time'
import { activityIcon } from './activity-icon'
import { activityStatus } from './activity-status'
import { ScheduleCard } from './ScheduleCard'
import styles from './schedule.module.css'

interface TodayActivityListProps {
  /** In the order of their beginnings. */
  activities: readonly KegiatanAbsensiModel[]
  /** Absent for those who may not see the whole schedule. */
  onOpen?: () => void
}

export function TodayActivityList({ activities, onOpen }: TodayActivityListProps) {
  const minute = useMinuteOfDay()
  const shown = activities.map(activity => ({ activity, status: activityStatus(activity, minute) }))
  const next = shown.find(({ status }) => status !== 'SELESAI')?.activity.serverId
  const row = useRef<HTMLUListElement>(null)
  // What is over lies to the left, out of the way.
  useEffect(() => {
    const card = next && row.current?.querySelector<HTMLElement>('[data-next]')
    if (row.current && card) row.current.scrollLeft = card.offsetLeft - row.current.offsetLeft - 16
  }, [next])
  return (
    <ul ref={row} className={styles.row}>
      {shown.map(({ activity, status }) => (
        <li key={activity.serverId} data-next={activity.serverId === next || undefined}>
          <ScheduleCard
            icon={activityIcon(activity.kategori, activity.isShalat)}
            title={activity.namaKegiatan}
            timeText={`${activity.jamMulai} - ${activity.jamSelesai}`}
            badge={status}
            caption={activity.kategori}
            detail={`Tol. ${activity.batasTerlambat}m`}
            accentColor="#765A1B"
            active={status === 'AKTIF'}
            finished={status === 'SELESAI'}
            onTap={onOpen}
          />
        </li>
      ))}
    </ul>
  )
}

function useMinuteOfDay(): number {
  const [minute, setMinute] = useState(() => toWib().minuteOfDay)
  useEffect(() => {
    const timer = setInterval(() => setMinute(toWib().minuteOfDay), 10_000)
    return () => clearInterval(timer)
  }, [])
  return minute
}
