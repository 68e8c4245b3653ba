import LeaveIcon from '@mui/icons-material/EventBusyOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import SwapIcon from '@mui/icons-material/SwapHoriz'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { useState } from 'react'
import { ScreenBar } from '@/ui/screen'
import { useNotifier } from '@/ui/state'
import { TabPages } from '@/ui/tab-pages'
import { LeaveTab } from './LeaveTab'
import { SwapTab } from './SwapTab'
import { shiftSwapRepositoryProvider } from './shift-swaps'

type Tab = 'leave' | 'swap'

/** A guard who cannot come asks for leave, or a colleague for another shift. */
export function ShiftSwapScreen({ initialTab }: { initialTab: Tab }) {
  const [tab, setTab] = useState(initialTab)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  return (
    <>
      <ScreenBar title="Izin & Pertukaran">
        <Tooltip title="Muat ulang">
          <IconButton color="primary" onClick={() => void repository.loadAll()}>
            <RefreshIcon />
          </IconButton>
        </Tooltip>
      </ScreenBar>
      <TabPages<Tab>
        pages={[
          { tab: 'leave', label: 'Izin Tidak Masuk', icon: <LeaveIcon />, content: <LeaveTab /> },
          { tab: 'swap', label: 'Tukar Shift', icon: <SwapIcon />, content: <SwapTab /> },
        ]}
        tab={tab}
        onTab={setTab}
      />
    </>
  )
}
