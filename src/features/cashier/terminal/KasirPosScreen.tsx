import StoreIcon from '@mui/icons-material/StorefrontOutlined'
import { useState } from 'react'
import { ListMessage, LoadFailure } from '@/ui/lists'
import { ScreenBar } from '@/ui/screen'
import { useContainer, useWatch } from '@/ui/state'
import { MerchantPicker } from './MerchantPicker'
import { OpenShiftView } from './OpenShiftView'
import { ShiftView } from './ShiftView'
import { KasirPosTerminal } from './terminal'
import styles from './terminal.module.css'
import type { KasirPosState } from './terminal-state'
import { Waiting } from './Waiting'

interface TerminalProps {
  terminal: KasirPosTerminal
  state: KasirPosState
}

export function KasirPosScreen() {
  const container = useContainer()
  const [terminal] = useState(() => new KasirPosTerminal(container))
  const state = useWatch(terminal.stateAtom)
  return (
    <>
      <ScreenBar title="Kasir POS Merchant" />
      <main className={styles.terminal}>
        <Merchants terminal={terminal} state={state} />
      </main>
    </>
  )
}

function Merchants({ terminal, state }: TerminalProps) {
  const { value: merchants, isLoading, failure } = state.merchants
  if (isLoading) return <Waiting />
  if (failure) return <LoadFailure message={String(failure)} onRetry={() => terminal.loadMerchants()} />
  if (!merchants?.length) {
    return (
      <ListMessage icon={<StoreIcon />} title="Akun Anda tidak terhubung dengan merchant aktif manapun." />
    )
  }
  return (
    <>
      {merchants.length > 1 && (
        <MerchantPicker
          merchants={merchants}
          chosen={state.activeMerchant}
          onChoose={merchant => terminal.chooseMerchant(merchant)}
        />
      )}
      <Shift terminal={terminal} state={state} />
    </>
  )
}

function Shift({ terminal, state }: TerminalProps) {
  const { activeShift } = state
  switch (activeShift.stage) {
    case 'loading':
      return <Waiting />
    case 'unknown':
      return <LoadFailure message={activeShift.reason} onRetry={() => terminal.loadActiveShift()} />
    case 'none':
      return <OpenShiftView terminal={terminal} state={state} />
    case 'open':
      return <ShiftView terminal={terminal} state={state} shift={activeShift.shift} />
  }
}
