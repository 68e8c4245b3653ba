import type { ReactNode } from 'react'
import { NavigationBar } from './shell/NavigationBar'
import { StatusStrip } from './shell/StatusStrip'

interface MainNavigationShellProps {
  /** None while the page on top covers the frame. */
  path: string | null
  children: ReactNode
}

/** The frame around the pages. `children` keep their place when it disappears, so nothing that was typed is lost. */
export function MainNavigationShell({ path, children }: MainNavigationShellProps) {
  return (
    <>
      {path !== null && <StatusStrip />}
      {children}
      {path !== null && <NavigationBar path={path} />}
    </>
  )
}
