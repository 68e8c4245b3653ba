import RefreshIcon from '@mui/icons-material/Refresh'
import type { ReactNode } from 'react'
import { ListMessage } from './ListMessage'

interface MonitoringEmptyStateProps {
  icon: ReactNode
  title: string
  message: string
  onRetry?: () => void
  accentColor?: string
}

/** There are no records. A list that could not be loaded shows `LoadFailure` instead. */
export function MonitoringEmptyState({ onRetry, ...message }: MonitoringEmptyStateProps) {
  const reload = onRetry && { label: 'Muat Ulang', icon: <RefreshIcon />, run: onRetry }
  return <ListMessage {...message} action={reload} />
}
