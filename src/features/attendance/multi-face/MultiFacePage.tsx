import CircularProgress from '@mui/material/CircularProgress'
import { useState } from 'react'
import { MultiFaceScanner } from '@/ui/faces/multi'
import { useContainer, usePart } from '@/ui/state'
import styles from './multi-face.module.css'
import { MultiFaceDesk } from './multi-face-desk'
import { RecentChips, ResultCards } from './Results'
import { SlimBar } from './SlimBar'

/** The camera's picture fills the page; all else lies over it. */
export function MultiFacePage() {
  const container = useContainer()
  const [desk] = useState(() => new MultiFaceDesk(container))
  const isLoading = usePart(desk.stateAtom, state => state.isLoading)
  return (
    <main className={styles.page}>
      {isLoading ? (
        <CircularProgress className={styles.loading} color="inherit" aria-label="Memuat" />
      ) : (
        <MultiFaceScanner scan={desk.scan} />
      )}
      <div className={styles.top}>
        <SlimBar desk={desk} />
        <RecentChips desk={desk} />
      </div>
      <ResultCards desk={desk} />
    </main>
  )
}
