import LinearProgress from '@mui/material/LinearProgress'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { RecordCount } from '@/ui/monitoring'
import { ScreenBar } from '@/ui/screen'
import { useNotifier, useWatch } from '@/ui/state'
import { BoyongHistoryList } from './BoyongHistoryList'
import { InProgressTab } from './InProgressTab'
import { SubmitTab } from './SubmitTab'
import { isInProgress } from './status'
import styles from './withdrawal.module.css'
import { type BoyongTab, boyongSubmissionsProvider, withdrawalsProvider } from './withdrawals'

const tabs: Readonly<Record<BoyongTab, string>> = {
  diproses: 'Diproses',
  ajukan: 'Ajukan',
  riwayat: 'Riwayat',
}

/** A student leaves the boarding school for good: asked for here, followed, and taken back. */
export function SantriBoyongScreen() {
  const { tab, isBusy } = useWatch(withdrawalsProvider)
  const withdrawals = useNotifier(withdrawalsProvider)
  const { value: submissions } = useWatch(boyongSubmissionsProvider)
  return (
    <>
      <ScreenBar title="Santri Boyong">
        <RecordCount count={submissions?.filter(isInProgress).length} unit="Diproses" />
      </ScreenBar>
      <Tabs
        value={tab}
        variant="fullWidth"
        className={styles.tabs}
        onChange={(_event, next) => withdrawals.show(next)}
      >
        {Object.entries(tabs).map(([value, label]) => (
          <Tab key={value} value={value} label={label} id={`boyong-${value}`} aria-controls="boyong-panel" />
        ))}
      </Tabs>
      {isBusy && <LinearProgress aria-label="Sedang diproses" />}
      <div id="boyong-panel" role="tabpanel" aria-labelledby={`boyong-${tab}`} className={styles.panel}>
        {tab === 'diproses' && <InProgressTab />}
        {tab === 'ajukan' && <SubmitTab />}
        {tab === 'riwayat' && <BoyongHistoryList />}
      </div>
    </>
  )
}
