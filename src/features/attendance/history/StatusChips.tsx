import { ChoiceChip, Strip } from '@/ui/pieces'
import type { AttendanceHistoryState } from './attendance-history'
import { type HistoryStatus, historyStatuses } from './filter'
import styles from './history.module.css'
import { statusTone } from './tones'

const statuses = Object.keys(historyStatuses) as HistoryStatus[]

interface StatusChipsProps {
  state: Pick<AttendanceHistoryState, 'counts' | 'statusFilter' | 'historyLoading'>
  onChange: (status: HistoryStatus | null) => void
}

/** Each chip tells how many rows it would show. */
export function StatusChips({ state, onChange }: StatusChipsProps) {
  const { counts, statusFilter, historyLoading } = state
  const chip = (status: HistoryStatus | null, label: string) => (
    <ChoiceChip
      key={label}
      label={historyLoading ? label : `${label} ${counts[status ?? 'total']}`}
      color={status ? statusTone(label)[0] : undefined}
      selected={status === statusFilter}
      onClick={() => onChange(status)}
    />
  )
  return (
    <Strip>
      {chip(null, 'Semua')}
      {statuses.map(status => chip(status, historyStatuses[status]))}
      {!historyLoading && counts.pending > 0 && (
        <span className={styles.pending}>{counts.pending} Pending</span>
      )}
    </Strip>
  )
}
