import { type ReactNode, useEffect } from 'react'
import { ProblemBox } from '@/ui/entries'
import { useIsSettled } from '@/ui/overlays'
import { focusPage } from '@/ui/pages'
import { usePart } from '@/ui/state'
import type { KunjunganWaliNotifier } from '../visit-desk'
import { CallResultPanel, CallState } from './CallResultPanel'
import { CardInputPanel } from './CardInputPanel'
import styles from './call.module.css'
import { GuardianCard, ScanResultPanel } from './ScanResultPanel'

/** One visit, from the card to the call. */
export function CallTab({ desk }: { desk: KunjunganWaliNotifier }) {
  const visit = usePart(desk.stateAtom, state => state.visit)
  const errorMessage = usePart(desk.stateAtom, state => state.errorMessage)
  return (
    <div className={styles.call}>
      {/* A screen reader tells what is new in a place that it knows: this one stays while the steps change. */}
      <div className={styles.told} role="status">
        {visit?.stage === 'choosing' && <GuardianCard scan={visit.scan} />}
        {visit?.stage === 'called' && <CallState announcer={desk.announcer} />}
      </div>
      <Panel key={visit?.stage ?? 'input'}>
        {!visit && <CardInputPanel desk={desk} />}
        {visit?.stage === 'choosing' && <ScanResultPanel desk={desk} visit={visit} />}
        {visit?.stage === 'called' && <CallResultPanel desk={desk} visit={visit} />}
      </Panel>
      {errorMessage && <ProblemBox text={errorMessage} />}
    </div>
  )
}

/** The second tap on "Panggil Santri" must not end the visit. */
function Panel({ children }: { children: ReactNode }) {
  const isSettled = useIsSettled()
  // What had the focus in this step goes with it.
  useEffect(() => focusPage, [])
  return (
    <div className={styles.panel} inert={!isSettled}>
      {children}
    </div>
  )
}
