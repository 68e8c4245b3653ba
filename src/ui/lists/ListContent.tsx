import type { ReactNode } from 'react'
import { LoadFailure, RefreshFailure } from './LoadFailure'
import { LoadingRows } from './LoadingRows'

interface ListContentProps {
  /** How many records the list has to show. */
  count: number
  isLoading: boolean
  /** Whether the last request failed, or the reason as a sentence. */
  failure: string | boolean | null
  /** What stands above the reason. */
  failureTitle?: string
  onRetry: () => void
  /** Shown only when the records were loaded and there are none. */
  empty: ReactNode
  accentColor?: string
  /** How many placeholder rows are shown while the records load. */
  rows?: number
  /** Replaces the placeholder rows. */
  loading?: ReactNode
  /** The records. They stay while they are loaded anew, and when that fails. */
  children: ReactNode
}

/** Decides what a list shows: its records, placeholders while they load, a failure, or that there are none. */
export function ListContent(props: ListContentProps) {
  const { count, isLoading, failure, failureTitle, onRetry, empty, accentColor, children } = props
  const { rows, loading = <LoadingRows count={rows} /> } = props
  if (count > 0) {
    return (
      <>
        {failure && !isLoading && <RefreshFailure onRetry={onRetry} />}
        {children}
      </>
    )
  }
  if (isLoading) return loading
  if (!failure) return empty
  const reason = typeof failure === 'string' ? failure : null
  return <LoadFailure title={failureTitle} message={reason} onRetry={onRetry} accentColor={accentColor} />
}
