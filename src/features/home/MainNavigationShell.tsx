import type { ReactNode } from 'react'
import { NavigationBar } from './shell/NavigationBar'
import { StatusStrip } from './shell/StatusStrip'

interface MainNavigationShellProps {
  /** None while the page on top covers the frame. */
  path: string | null
  children: ReactNode
}

/** The frame around the pages. They keep their place in it when it goes, and so what was typed into them. */
export function MainNavigationShell({ path, children }: MainNavigationShellProps) {
  return (
    <>
      {path !== null && <StatusStrip />}
      {children}
      {path !== null && <NavigationBar path={path} />}
    </>
  )
}
