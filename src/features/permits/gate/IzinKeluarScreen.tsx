import Tab from '@mui/material/Tab'
import Tabs from '@mui/material/Tabs'
import { useEffect, useState } from 'react'
import { focusPage } from '@/ui/pages'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useContainer, usePart } from '@/ui/state'
import { GateForm } from './GateForm'
import { GateList } from './GateList'
import { type GateState, IzinKeluarGate } from './gate'
import styles from './gate.module.css'
import { useKnownPermits } from './known-permits'

/** The desk at the school's gate: who goes out, and who is back. */
export function IzinKeluarScreen() {
  const container = useContainer()
  const [gate] = useState(() => new IzinKeluarGate(container))
  const tab = usePart(gate.stateAtom, state => state.tab)
  const known = useKnownPermits(gate)
  // A form that was sent gives way to the list. The focus must not stay in the hidden form.
  useEffect(focusPage, [tab])

  const label = (of: GateState['tab']) => ({ value: of, id: `gate-tab-${of}`, 'aria-controls': `gate-${of}` })
  const panel = (of: GateState['tab']) => ({
    id: `gate-${of}`,
    role: 'tabpanel',
    'aria-labelledby': `gate-tab-${of}`,
    className: styles.panel,
    hidden: tab !== of,
  })
  return (
    <>
      <ScreenBar title="Izin Keluar">
        {known && <span className={styles.outside}>{known.active.length} di Luar</span>}
      </ScreenBar>
      <Tabs
        value={tab}
        variant="fullWidth"
        className={styles.tabs}
        onChange={(_event, next) => gate.onGateTabChanged(next)}
      >
        <Tab label="Riwayat & Aktif" {...label('list')} />
        <Tab label="Catat Keluar" {...label('form')} />
      </Tabs>
      <div {...panel('list')}>
        <PullToRefresh onRefresh={() => gate.loadIzinKeluarLists()}>
          <ScreenContent>
            <GateList gate={gate} />
          </ScreenContent>
        </PullToRefresh>
      </div>
      <div {...panel('form')}>
        <div className={styles.scroll}>
          <ScreenContent>
            <GateForm gate={gate} />
          </ScreenContent>
        </div>
      </div>
    </>
  )
}
