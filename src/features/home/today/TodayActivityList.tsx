import { useEffect, useState } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import { activityStatus } from '@/core/kegiatan'
import { toWib } from '@/core/time'
import { activityIcon, Strip } from '@/ui/pieces'
import { ScheduleCard } from '../ScheduleCard'

interface TodayActivityListProps {
  /** In the order of their beginnings. */
  activities: readonly KegiatanAbsensiModel[]
  /** Absent for those who may not see the whole schedule. */
  onOpen?: () => void
}

export function TodayActivityList({ activities, onOpen }: TodayActivityListProps) {
  const minute = useMinuteOfDay()
  const shown = activities.map(activity => ({ activity, status: activityStatus(activity, minute) }))
  return (
    <Strip label="Kegiatan hari ini" startAt={shown.findIndex(({ status }) => status !== 'SELESAI')}>
      {shown.map(({ activity, status }) => (
        <ScheduleCard
          key={activity.serverId}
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
      ))}
    </Strip>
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
