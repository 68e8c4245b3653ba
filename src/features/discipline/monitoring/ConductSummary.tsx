import DoneIcon from '@mui/icons-material/CheckCircleOutlined'
import PendingIcon from '@mui/icons-material/PendingActionsOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import type { ReactNode } from 'react'
import { lenientInt } from '@/core/numbers'
import { toneColours } from '@/ui/monitoring'
import { tintOf } from '@/ui/pieces'
import styles from './summary.module.css'

interface ConductSummaryProps {
  labels: readonly [points: string, open: string, done: string]
  /** As the school counted them; none before it has answered. */
  counts: readonly [points: unknown, open: unknown, done: unknown] | null
}

export function ConductSummary({ labels: [points, open, done], counts }: ConductSummaryProps) {
  const tile = (index: 0 | 1 | 2, label: string, unit: string, icon: ReactNode, colour: string) => (
    <div style={tintOf(colour)}>
      <dt>{label}</dt>
      <dd>
        {icon}
        {counts ? `${lenientInt(counts[index])} ${unit}` : '…'}
      </dd>
    </div>
  )
  return (
    <dl className={styles.tiles}>
      {tile(0, points, 'Poin', <WarningIcon />, toneColours.bad)}
      {tile(1, open, 'Kasus', <PendingIcon />, toneColours.notice)}
      {tile(2, done, 'Kasus', <DoneIcon />, toneColours.good)}
    </dl>
  )
}
