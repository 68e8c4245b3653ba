import HistoryIcon from '@mui/icons-material/History'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import Button from '@mui/material/Button'
import { CardList, keysOf, ListCard, ListMessage, LoadFailure, LoadingRows, RefreshFailure } from '@/ui/lists'
import { ChoiceChip, ColorTag, IconTile } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { CancelButton } from './CancelButton'
import { showBoyongDetailSheet } from './DetailSheet'
import { boyongHistoryProvider, type HistoryFilter, historyFilters } from './history'
import type { BoyongLetterEntry } from './records'
import { isIssued, letterStatus } from './status'
import styles from './withdrawal.module.css'

export function BoyongHistoryList() {
  const { search, filter, entries, isOld } = useWatch(boyongHistoryProvider)
  const history = useNotifier(boyongHistoryProvider)
  const keys = keysOf(entries, ({ id, siswaId, tanggal }) => id ?? [siswaId, tanggal])
  return (
    <PullToRefresh onRefresh={() => history.loadBoyongHistory()}>
      <ScreenContent>
        <SearchField label="Cari nama atau NIS" text={search} onText={next => history.searchFor(next)} />
        <div className={styles.chips}>
          {(Object.keys(historyFilters) as HistoryFilter[]).map(each => (
            <ChoiceChip
              key={each}
              label={historyFilters[each]}
              selected={each === filter}
              onClick={() => history.choose(each)}
            />
          ))}
        </div>
        {isOld && entries.length > 0 && <RefreshFailure onRetry={() => void history.renew()} />}
        <CardList label="Riwayat surat boyong">
          {entries.map((entry, index) => (
            <LetterCard key={keys[index]} entry={entry} />
          ))}
        </CardList>
        <BelowEntries />
      </ScreenContent>
    </PullToRefresh>
  )
}

function LetterCard({ entry }: { entry: BoyongLetterEntry }) {
  const { id, siswaId, nama, nis, tanggal, status } = entry
  const container = useContainer()
  const history = useNotifier(boyongHistoryProvider)
  const { label, colour } = letterStatus(status)
  return (
    <ListCard
      lead={
        <IconTile size={40}>
          <PersonIcon />
        </IconTile>
      }
      title={nama}
      text={tanggal ? `${nis} · ${tanggal}` : nis}
      trailing={<ColorTag label={label} color={colour} />}
      onOpen={() => void showBoyongDetailSheet(container, siswaId)}
    >
      {isIssued(status) && id && (
        <CancelButton
          id={id}
          nama={nama}
          status={status}
          onCancelled={() => void history.loadBoyongHistory()}
        />
      )}
    </ListCard>
  )
}

function BelowEntries() {
  const { entries, hasMore, isLoading, failure } = useWatch(boyongHistoryProvider)
  const history = useNotifier(boyongHistoryProvider)
  if (failure) return <LoadFailure message={failure} onRetry={() => void history.retry()} />
  if (isLoading) return <LoadingRows count={entries.length > 0 ? 1 : 4} />
  if (entries.length === 0) return <ListMessage icon={<HistoryIcon />} title="Belum ada riwayat." />
  return (
    hasMore && (
      <Button variant="outlined" onClick={() => void history.loadBoyongHistory(true)}>
        Muat lagi
      </Button>
    )
  )
}
