import HistoryIcon from '@mui/icons-material/History'
import SendIcon from '@mui/icons-material/SendOutlined'
import { useState } from 'react'
import { ScreenBar } from '@/ui/screen'
import { useContainer, useWatch } from '@/ui/state'
import { TabPages } from '@/ui/tab-pages'
import { ComposeTab } from './ComposeTab'
import { HistoryTab } from './HistoryTab'
import { LaporPengurus } from './report'

/** Lets anybody write to the management staff. The school forwards the message to their phones. */
export function LaporPengurusScreen() {
  const container = useContainer()
  const [report] = useState(() => new LaporPengurus(container))
  const [tab, setTab] = useState<'compose' | 'history'>('compose')
  const { value: history } = useWatch(report.history.stateAtom)
  return (
    <>
      <ScreenBar title="Lapor Pengurus" />
      <TabPages
        pages={[
          {
            tab: 'compose',
            label: 'Kirim Pesan',
            icon: <SendIcon />,
            content: <ComposeTab report={report} onSent={() => setTab('history')} />,
          },
          {
            tab: 'history',
            label: history ? `Riwayat (${history.length})` : 'Riwayat',
            icon: <HistoryIcon />,
            content: <HistoryTab records={report.history} />,
          },
        ]}
        tab={tab}
        onTab={setTab}
      />
    </>
  )
}
