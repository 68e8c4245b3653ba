import InboxIcon from '@mui/icons-material/InboxOutlined'
import { type ReactNode, useId } from 'react'
import { CardList, ListContent, ListMessage } from '@/ui/lists'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { useNotifier, useWatch } from '@/ui/state'
import { useSteadyRows } from '@/ui/steady-rows'
import { shiftSwapRepositoryProvider } from './shift-swaps'
import styles from './shifts.module.css'

/** The frame of both tabs. It stays empty until the guard's own schedules have arrived or failed to load. */
export function RequestsPage({ children }: { children: ReactNode }) {
  const { upcomingSchedules, leaveRequests, swapOptions, incomingRequests, isLoading, failure } =
    useWatch(shiftSwapRepositoryProvider)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  const known = [upcomingSchedules, leaveRequests, swapOptions, incomingRequests].filter(list => list)
  const isFirstLoad = isLoading && !upcomingSchedules && !failure
  return (
    <PullToRefresh onRefresh={() => repository.loadAll()}>
      <ScreenContent as="div">
        <ListContent
          count={isFirstLoad ? 0 : known.length}
          isLoading={isLoading}
          failure={failure}
          onRetry={() => void repository.loadAll()}
          empty={null}
        >
          {children}
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}

interface RequestsProps<R> {
  title: string
  /** Null until the school has sent the list. */
  requests: readonly R[] | null
  empty: string
  card: (request: R) => ReactNode
}

export function Requests<R>({ title, requests, empty, card }: RequestsProps<R>) {
  const heading = useId()
  const { isLoading } = useWatch(shiftSwapRepositoryProvider)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  const list = useSteadyRows<HTMLUListElement>()
  return (
    <section className={styles.requests} aria-labelledby={heading}>
      <h2 id={heading}>{title}</h2>
      <ListContent
        count={requests?.length ?? 0}
        isLoading={isLoading && !requests}
        failure={!requests}
        onRetry={() => void repository.loadAll()}
        empty={<ListMessage icon={<InboxIcon />} title={empty} />}
        rows={2}
      >
        <CardList ref={list} label={title}>
          {requests?.map(card)}
        </CardList>
      </ListContent>
    </section>
  )
}
