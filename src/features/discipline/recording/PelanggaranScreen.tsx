import AddIcon from '@mui/icons-material/AddCircleOutlined'
import HistoryIcon from '@mui/icons-material/History'
import { useState } from 'react'
import { RecordCount } from '@/ui/monitoring'
import { ScreenBar } from '@/ui/screen'
import { useContainer, useWatch } from '@/ui/state'
import { TabPages } from '@/ui/tab-pages'
import { RecordTab } from './RecordTab'
import { todayPelanggaranProvider } from './records'
import { TodayTab } from './TodayTab'
import { ViolationForm } from './violation-form'

/** Staff note who broke a rule of the school, and see what was noted on this device today. */
export function PelanggaranScreen() {
  const container = useContainer()
  const [form] = useState(() => new ViolationForm(container))
  const [tab, setTab] = useState<'today' | 'new'>('today')
  const { value } = useWatch(todayPelanggaranProvider)
  return (
    <>
      <ScreenBar title="Pelanggaran">
        <RecordCount count={value?.length} unit="Kasus" />
      </ScreenBar>
      <TabPages
        pages={[
          { tab: 'today', label: 'Riwayat Hari Ini', icon: <HistoryIcon />, content: <TodayTab /> },
          {
            tab: 'new',
            label: 'Catat Baru',
            icon: <AddIcon />,
            content: <RecordTab form={form} onSaved={() => setTab('today')} />,
          },
        ]}
        tab={tab}
        onTab={setTab}
      />
    </>
  )
}
