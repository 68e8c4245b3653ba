import CalculateIcon from '@mui/icons-material/CalculateOutlined'
import ApprovedIcon from '@mui/icons-material/CheckCircleOutlined'
import DraftIcon from '@mui/icons-material/EditNoteOutlined'
import LockIcon from '@mui/icons-material/LockOutlined'
import ReviewIcon from '@mui/icons-material/RateReviewOutlined'
import type { ReactNode } from 'react'

interface KpiStatus {
  readonly label: string
  readonly color: string
  readonly icon: ReactNode
}

const draft: KpiStatus = { label: 'Draf', color: '#757575', icon: <DraftIcon /> }
const statuses = new Map<string, KpiStatus>([
  ['locked', { label: 'Dikunci', color: '#424242', icon: <LockIcon /> }],
  ['approved', { label: 'Disetujui', color: '#2E7D32', icon: <ApprovedIcon /> }],
  ['reviewed', { label: 'Ditinjau', color: '#1565C0', icon: <ReviewIcon /> }],
  ['calculated', { label: 'Dihitung', color: '#E65100', icon: <CalculateIcon /> }],
])

/** How far the school has come with a month's score. */
export const kpiStatusOf = (status: string): KpiStatus => statuses.get(status) ?? draft
