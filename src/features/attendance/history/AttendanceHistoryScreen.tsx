import RefreshIcon from '@mui/icons-material/Refresh'
import IconButton from '@mui/material/IconButton'
import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import Tooltip from '@mui/material/Tooltip'
import { type UIEvent, useState } from 'react'
import { CenteredContent } from '@/ui/lists'
import { ScreenBar } from '@/ui/screen'
import { useContainer } from '@/ui/state'
import { AlpaRecap } from './alpa-recap'
import { AttendanceHistory } from './attendance-history'
import { HistoryTab } from './HistoryTab'
import styles from './history.module.css'
import { RecapTab } from './RecapTab'

/** How far before its end, in points, the list asks for more. */
const NEAR_END = 200

/** Shows staff which students came to which activity, and which were often absent. */
export function AttendanceHistoryScreen({ kegiatanId }: { kegiatanId: string | null }) {
  const container = useContainer()
  const [history] = useState(() => new AttendanceHistory(container, kegiatanId || null))
  const [recap] = useState(() => new AlpaRecap(container))
  const [tab, setTab] = useState<'riwayat' | 'alpa'>('riwayat')

  const refresh = () => {
    history.refresh()
    recap.forget()
    if (tab === 'alpa') void recap.loadAlpaRecap({ force: true })
  }
  const loadMoreNearEnd = ({ currentTarget: list }: UIEvent) => {
    const left = list.scrollHeight - list.scrollTop - list.clientHeight
    if (left < NEAR_END) void history.loadMoreRiwayat()
  }
  const panel = (of: typeof tab) => ({
    id: `history-${of}`,
    role: 'tabpanel',
    'aria-labelledby': `history-tab-${of}`,
    className: styles.panel,
    hidden: tab !== of,
  })
  const label = (of: typeof tab) => ({ value: of, id: `history-tab-${of}`, 'aria-controls': `history-${of}` })

  return (
    <>
      <ScreenBar title="Riwayat Absensi" fallback="/absensi">
        <Tooltip title="Segarkan Data" disableInteractive>
          <IconButton onClick={refresh}>
            <RefreshIcon />
          </IconButton>
        </Tooltip>
      </ScreenBar>
      <Tabs
        value={tab}
        variant="fullWidth"
        className={styles.tabs}
        onChange={(_event, next) => {
          setTab(next)
          recap.turnTo(next === 'alpa')
        }}
      >
        <Tab label="Riwayat" {...label('riwayat')} />
        <Tab label="Sering Alpa" {...label('alpa')} />
      </Tabs>
      <main className={styles.pages}>
        <div {...panel('riwayat')} onScroll={loadMoreNearEnd}>
          <CenteredContent padding="0 var(--page-side)">
            <HistoryTab history={history} recap={recap} />
          </CenteredContent>
        </div>
        <div {...panel('alpa')}>
          <CenteredContent padding="0 var(--page-side)">
            <RecapTab history={history} recap={recap} />
          </CenteredContent>
        </div>
      </main>
    </>
  )
}
