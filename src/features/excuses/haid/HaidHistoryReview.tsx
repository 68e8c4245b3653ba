import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import HelpIcon from '@mui/icons-material/HelpOutlineOutlined'
import WarningIcon from '@mui/icons-material/WarningAmber'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { type ReactNode, useState } from 'react'
import type { WibTime } from '@/core/time'
import { tintOf } from '@/ui/pieces'
import { useNotifier, useWatch } from '@/ui/state'
import styles from './haid.module.css'
import { haidHistory } from './haid-school'
import { type HaidPeriod, type HaidReviewVerdict, haidPeriodText, reviewHaidHistory } from './review'

const looks: Readonly<Record<HaidReviewVerdict, { colour: string; icon: ReactNode; label: string }>> = {
  perluDitanyakan: { colour: '#FF9800', icon: <WarningIcon />, label: 'PERLU DITANYAKAN' },
  wajar: { colour: '#4CAF50', icon: <CheckIcon />, label: 'WAJAR' },
  belumAda: { colour: '#607D8B', icon: <HelpIcon />, label: 'BELUM ADA RIWAYAT' },
}

interface HaidHistoryReviewProps {
  siswaId: string
  /** The first day of the period that is to be recorded. */
  newStart?: WibTime
}

/** What staff should know of a student before they decide. `siswaId` is read once: give each student a `key`. */
export function HaidHistoryReview({ siswaId, newStart }: HaidHistoryReviewProps) {
  const [history] = useState(() => haidHistory(siswaId))
  const { value, isLoading } = useWatch(history)
  const operations = useNotifier(history)
  const [isExpanded, setExpanded] = useState(false)
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <CircularProgress size={28} aria-label="Memuat riwayat haid" />
      </div>
    )
  }
  if (!value) {
    return (
      <div className={styles.review} style={tintOf(looks.belumAda.colour)} role="alert">
        {siswaId ? (
          <>
            Riwayat tidak bisa dimuat. Periksa internet sebelum memutuskan.
            <Button onClick={() => void operations.reload()}>Coba lagi</Button>
          </>
        ) : (
          'Riwayat tidak bisa dimuat karena catatan ini tidak mencantumkan nama santri.'
        )}
      </div>
    )
  }
  const { verdict, reason, periods, typicalDays, typicalCycleDays } = reviewHaidHistory(value, newStart)
  const { colour, icon, label } = looks[verdict]
  const cycle = typicalCycleDays === null ? '' : `, tiap ${typicalCycleDays} hari`
  return (
    <div className={styles.review} style={tintOf(colour)}>
      <div role="status">
        <strong className={styles.verdict}>
          {icon}
          {label}
        </strong>
        {reason}
      </div>
      {typicalDays !== null && (
        <b>
          Biasanya {typicalDays} hari{cycle} (dari {periods.length} catatan)
        </b>
      )}
      <ul className={styles.periods}>
        {periods.slice(0, isExpanded ? undefined : 3).map((period, index) => (
          <Period key={index} period={period} />
        ))}
      </ul>
      {!isExpanded && periods.length > 3 && (
        <Button onClick={() => setExpanded(true)}>Lihat semua ({periods.length})</Button>
      )}
    </div>
  )
}

const Period = ({ period: { start, end, days, flags } }: { period: HaidPeriod }) => (
  <li>
    <span>{haidPeriodText(start, end)}</span>
    <b>{days} hari</b>
    {flags.length > 0 && <small>{flags.join(' · ')}</small>}
  </li>
)
