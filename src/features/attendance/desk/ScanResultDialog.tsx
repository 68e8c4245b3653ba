import { useCallback, useSyncExternalStore } from 'react'
import { useBackHandler } from '@/ui/pages'
import { tintOf } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import { resultLooks } from './looks'
import styles from './result.module.css'
import { SantriPhoto } from './SantriPhoto'

const isSame = (message: string, heading: string) => message.toUpperCase() === heading

/**
 * Readable from two metres away. Unlike the application's other dialogs it takes no focus, because somebody may be
 * typing a password, and does not fade in, because the next student waits.
 */
export function ScanResultDialog({ desk }: { desk: AttendanceDesk }) {
  const container = useContainer()
  // Renders the result at once, before all the counts that a stored record changes.
  const state = useSyncExternalStore(
    useCallback(changed => container.sub(desk.stateAtom, changed), [container, desk]),
    () => desk.state,
  )
  useBackHandler(
    useCallback(() => {
      const isOpen = desk.state.scanResult !== null
      desk.closeScanResult()
      return isOpen
    }, [desk]),
  )
  const { scanResult: result, lastResultTitle: title, lastScannedSantri: santri } = state
  const usual = title && resultLooks[title]
  const look = result && usual && { ...usual, heading: result.heading ?? usual.heading }
  return (
    <>
      {/* Screen readers read out what changes in an existing element. The key makes repeated words a change. */}
      <p role="alert" className={styles.heard}>
        <span key={state.lastResultTime?.getTime()}>{state.lastResultMessage}</span>
      </p>
      {look && (
        // biome-ignore lint/a11y/useKeyWithClickEvents: it closes by itself, and the back gesture closes it too
        <div
          role="dialog"
          aria-label={look.heading}
          className={styles.result}
          style={tintOf(look.colour)}
          onClick={() => desk.closeScanResult()}
        >
          <div className={styles.outcome}>
            <span className={styles.icon} aria-hidden>
              {look.icon}
            </span>
            <h2>{look.heading}</h2>
            {!isSame(result.message, look.heading) && <p>{result.message}</p>}
          </div>
          {santri && (
            <div className={styles.santri}>
              <SantriPhoto santri={santri} />
              <strong>{santri.nama}</strong>
              <span>NIS: {santri.noInduk}</span>
            </div>
          )}
          <footer>
            {result.subtitle && <span>{result.subtitle}</span>}
            <em>Menutup otomatis dalam 2 detik...</em>
          </footer>
        </div>
      )}
    </>
  )
}
