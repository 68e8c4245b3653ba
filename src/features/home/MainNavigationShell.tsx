import type { ReactNode } from 'react'

export function MainNavigationShell({ children }: { path: string | null; children: ReactNode }) {
  return children
}
