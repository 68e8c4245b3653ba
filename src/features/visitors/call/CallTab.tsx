import { type ReactNode, useEffect, useLayoutEffect, useRef } from 'react'
import { ProblemBox } from '@/ui/entries'
import { useIsSettled } from '@/ui/overlays'
import { focusPage } from '@/ui/pages'
import { usePart } from '@/ui/state'
import type { Visit } from '../desk-state'
import type { KunjunganWaliNotifier } from '../visit-desk'
import { CallResultPanel, CallState } from './CallResultPanel'
import { CardInputPanel } from './CardInputPanel'
import styles from './call.module.css'
import { GuardianCard, ScanResultPanel } from './ScanResultPanel'

/** One visit, from the card to the call. */
export function CallTab({ desk }: { desk: KunjunganWaliNotifier }) {
  const visit = usePart(desk.stateAtom, state => state.visit)
  const isCalled = visit?.call.kind === 'called'
  const errorMessage = usePart(desk.stateAtom, state => state.errorMessage)
  return (
    <div className={styles.call}>
      {/* A screen reader tells what is new in a place that it knows: this one stays while the steps change. */}
      <div className={styles.told} role="status">
        {visit && !isCalled && <GuardianCard scan={visit.scan} />}
        {isCalled && <CallState announcer={desk.announcer} />}
      </div>
      <Panel key={stepOf(visit)}>
        {!visit && <CardInputPanel desk={desk} />}
        {visit && !isCalled && <ScanResultPanel desk={desk} visit={visit} />}
        {isCalled && <CallResultPanel desk={desk} visit={visit} call={visit.call} />}
      </Panel>
      {errorMessage && <ProblemBox text={errorMessage} />}
    </div>
  )
}

/** Where a warning comes or goes, another button lies under the finger: that is a step, too. */
function stepOf(visit: Visit | null): string {
  if (!visit) return 'card'
  const { call, isCalling } = visit
  if (call.kind !== 'called') return 'choosing'
  return call.audioError && !isCalling ? 'unheard' : 'called'
}

/** The second tap on "Panggil Santri" must not end the visit. */
function Panel({ children }: { children: ReactNode }) {
  const isSettled = useIsSettled()
  const panel = useRef<HTMLDivElement>(null)
  // However far down the last step was read, this one begins at its top.
  useLayoutEffect(() => {
    const page = panel.current?.closest('[role=tabpanel]')
    if (page) page.scrollTop = 0
  }, [])
  // What had the focus in this step goes with it.
  useEffect(() => focusPage, [])
  return (
    <div ref={panel} className={styles.panel} inert={!isSettled}>
      {children}
    </div>
  )
}
