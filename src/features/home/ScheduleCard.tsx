import type { ReactNode } from 'react'
import { IconTile, tintOf } from '@/ui/pieces'
import styles from './schedule.module.css'

interface ScheduleCardProps {
  icon: ReactNode
  title: string
  timeText: string
  badge?: string
  caption: string
  detail: string
  /** For an entry that is still to come. The running one has the brand's colour. */
  accentColor: string
  active: boolean
  finished: boolean
  /** Without it the card cannot be tapped. */
  onTap?: () => void
}

/** One entry of a row that scrolls sideways. */
export function ScheduleCard(props: ScheduleCardProps) {
  const { icon, title, timeText, badge, caption, detail, accentColor, active, finished, onTap } = props
  const Box = onTap ? 'button' : 'div'
  return (
    <Box
      type={onTap && 'button'}
      className={styles.card}
      style={tintOf(finished ? 'var(--outline)' : active ? undefined : accentColor)}
      data-stage={finished ? 'finished' : active ? 'active' : 'coming'}
      onClick={onTap}
    >
      <span className={styles.first}>
        <IconTile size={32}>{icon}</IconTile>
        <span className={styles.time}>{timeText}</span>
        {badge && <span className={styles.badge}>{badge}</span>}
      </span>
      <span className={styles.title}>{title}</span>
      <span className={styles.caption}>
        {caption} • {detail}
      </span>
    </Box>
  )
}
