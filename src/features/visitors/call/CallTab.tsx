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
      {/* Screen readers read out what changes in an existing element, so this one stays while the steps change. */}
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

/** A warning that comes or goes moves the buttons under the finger, so that is a new step, too. */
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
  // Each step begins at its top, however far the last one was scrolled.
  useLayoutEffect(() => {
    const page = panel.current?.closest('[role=tabpanel]')
    if (page) page.scrollTop = 0
  }, [])
  // When this step goes, the focus would be lost with it.
  useEffect(() => focusPage, [])
  return (
    <div ref={panel} className={styles.panel} inert={!isSettled}>
      {children}
    </div>
  )
}
