import EditNoteIcon from '@mui/icons-material/EditNote'
import LogoutIcon from '@mui/icons-material/ExitToApp'
import GridIcon from '@mui/icons-material/GridView'
import HistoryIcon from '@mui/icons-material/History'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import PointOfSaleIcon from '@mui/icons-material/PointOfSale'
import Button from '@mui/material/Button'
import type { ReactNode } from 'react'
import { formatRupiahSymbol } from '@/core/numbers'
import { type TabPage, TabPages } from '@/ui/tab-pages'
import type { MerchantShiftModel } from '../merchants'
import { CheckoutBar } from './CheckoutBar'
import { InputTab } from './InputTab'
import { KatalogTab } from './KatalogTab'
import { RiwayatTab } from './RiwayatTab'
import type { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'
import type { KasirPosState, TerminalTab } from './terminal-state'

interface ShiftViewProps {
  terminal: KasirPosTerminal
  state: KasirPosState
  shift: MerchantShiftModel
}

/** Selling, while a shift is open. During a payment only the tabs can be used. */
export function ShiftView({ terminal, state, shift }: ShiftViewProps) {
  const pages: readonly TabPage<TerminalTab>[] = [
    {
      tab: 'katalog',
      label: 'Katalog',
      icon: <GridIcon />,
      content: <KatalogTab terminal={terminal} state={state} />,
    },
    {
      tab: 'input',
      label: 'Input',
      icon: <EditNoteIcon />,
      content: <InputTab terminal={terminal} amount={state.keypadAmount} />,
    },
    {
      tab: 'riwayat',
      label: 'Riwayat',
      icon: <HistoryIcon />,
      content: <RiwayatTab terminal={terminal} state={state} shift={shift} />,
    },
  ]
  return (
    <div className={styles.shift} aria-busy={state.isBusy}>
      <header className={styles.shiftHeader}>
        <div>
          <Fact icon={<PersonIcon />}>{shift.cashierName}</Fact>
          <Fact icon={<PointOfSaleIcon />}>Omset: {formatRupiahSymbol(shift.salesAmount)}</Fact>
        </div>
        <Button size="small" color="error" startIcon={<LogoutIcon />} onClick={() => terminal.closeShift()}>
          Tutup Shift
        </Button>
      </header>
      <TabPages as="div" pages={pages} tab={state.tab} onTab={tab => terminal.selectTab(tab)} />
      {state.tab !== 'riwayat' && <CheckoutBar terminal={terminal} state={state} />}
    </div>
  )
}

const Fact = ({ icon, children }: { icon: ReactNode; children: ReactNode }) => (
  <span className={styles.fact}>
    {icon}
    <span>{children}</span>
  </span>
)
