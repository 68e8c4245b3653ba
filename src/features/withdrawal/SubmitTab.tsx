import AddIcon from '@mui/icons-material/AddCircleOutlineOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import { ProblemBox } from '@/ui/entries'
import { CardList, ListCard, LoadingRows } from '@/ui/lists'
import { IconTile } from '@/ui/pieces'
import { ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useNotifier, useWatch } from '@/ui/state'
import { candidateSearchProvider } from './candidate-search'
import styles from './withdrawal.module.css'
import { withdrawalsProvider } from './withdrawals'

export function SubmitTab() {
  const { text, stage } = useWatch(candidateSearchProvider)
  const search = useNotifier(candidateSearchProvider)
  return (
    <ScreenContent>
      <p className={styles.hint}>
        Cari santri mukim yang akan diajukan boyong. Santri yang sudah diajukan tidak muncul.
      </p>
      <SearchField
        label="Ketik nama atau NIS santri"
        text={text}
        isSearching={stage === 'searching'}
        onText={next => search.searchCandidatesDebounced(next)}
      />
      <Found />
    </ScreenContent>
  )
}

function Found() {
  const { stage, candidates, failure } = useWatch(candidateSearchProvider)
  const { isBusy } = useWatch(withdrawalsProvider)
  const withdrawals = useNotifier(withdrawalsProvider)
  if (stage === 'failed') return <ProblemBox text={failure} />
  if (stage === 'tooShort') return <p className={styles.hint}>Ketik minimal 2 huruf</p>
  if (candidates.length === 0) {
    return stage === 'searching' ? (
      <LoadingRows count={3} />
    ) : (
      <p className={styles.hint}>Tidak ada santri mukim yang cocok.</p>
    )
  }
  return (
    <CardList label="Santri mukim">
      {candidates.map(candidate => (
        <ListCard
          key={candidate.id}
          lead={
            <IconTile size={40}>
              <PersonIcon />
            </IconTile>
          }
          title={candidate.nama}
          text={`${candidate.nis} · Kamar ${candidate.kamar ?? '-'}`}
          trailing={<AddIcon color="primary" />}
          onOpen={isBusy ? undefined : () => void withdrawals.startBoyongSubmission(candidate)}
        />
      ))}
    </CardList>
  )
}
