import { useEffect, useState } from 'react'
import { pageStackProvider } from '@/ui/pages'
import { ScreenBar, ScreenContent } from '@/ui/screen'
import { useContainer, useNotifier } from '@/ui/state'
import { StaffPasswordAuthScreen } from '../picker/StaffPasswordAuthScreen'
import { releaseLandscape, verifyForDesk } from './full-screen'
import { MultiFacePage } from './MultiFacePage'
import styles from './multi-face.module.css'

const hint = 'Masukkan password akun Anda untuk membuka kamera pemindaian Absensi Multi-Face.'

/** Asks for the password each time it opens: somebody must answer for a camera that records everybody in view. */
export function MultiFaceAbsensiScreen() {
  const container = useContainer()
  const stack = useNotifier(pageStackProvider)
  const [isUnlocked, setUnlocked] = useState(false)
  useEffect(() => () => void releaseLandscape(container), [container])
  if (isUnlocked) return <MultiFacePage />
  return (
    <>
      <ScreenBar title="Absensi Multi-Face" />
      <ScreenContent>
        <section className={styles.gate} aria-label="Otorisasi Pengurus">
          <StaffPasswordAuthScreen
            hint={hint}
            verify={password => verifyForDesk(container, password)}
            close={isConfirmed => (isConfirmed ? setUnlocked(true) : stack.back('/'))}
          />
        </section>
      </ScreenContent>
    </>
  )
}
