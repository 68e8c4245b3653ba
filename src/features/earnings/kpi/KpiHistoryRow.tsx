import NoneIcon from '@mui/icons-material/Remove'
import DownIcon from '@mui/icons-material/TrendingDown'
import FlatIcon from '@mui/icons-material/TrendingFlat'
import UpIcon from '@mui/icons-material/TrendingUp'
import { formatRupiahSymbol, roundHalfAway } from '@/core/numbers'
import { tintOf } from '@/ui/pieces'
import shared from '../earnings.module.css'
import { formatKpiPeriod } from '../period'
import { gradeLetterForScore, kpiScoreColor } from './grades'
import { changeText } from './history'
import styles from './kpi.module.css'
import type { KpiHistoryItem } from './kpi-saya'
import { kpiStatusOf } from './statuses'

const grey = '#9E9E9E'

export function KpiHistoryRow({ month, change }: { month: KpiHistoryItem; change: number | null }) {
  const { periodMonth, finalScore, totalBonus, status } = month
  const stage = kpiStatusOf(status)
  return (
    <li style={tintOf(kpiScoreColor(finalScore))}>
      <b className={shared.badge}>{gradeLetterForScore(finalScore)}</b>
      <span className={styles.words}>
        <b>{formatKpiPeriod(periodMonth)}</b>
        {totalBonus >= 1 ? (
          <span>Bonus: {formatRupiahSymbol(totalBonus)}</span>
        ) : (
          <span>
            Status:{' '}
            <b className={styles.tinted} style={tintOf(status === 'locked' ? grey : stage.color)}>
              {stage.label}
            </b>
          </span>
        )}
      </span>
      <span className={styles.points}>
        <b>{roundHalfAway(finalScore)}</b>
        <Change change={change} />
      </span>
    </li>
  )
}

function Change({ change }: { change: number | null }) {
  const [Icon, colour] =
    change === null
      ? [NoneIcon, grey]
      : change > 0
        ? [UpIcon, '#286958']
        : change < 0
          ? [DownIcon, '#BA1A1A']
          : [FlatIcon, grey]
  return (
    <small className={styles.tinted} style={tintOf(colour)}>
      <Icon />
      {changeText(change)}
    </small>
  )
}
