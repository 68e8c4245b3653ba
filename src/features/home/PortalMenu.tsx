import { Component, type ReactNode, Suspense } from 'react'
import { snackbarsProvider } from '@/ui/overlays'
import { lazyScreen, retryFailedLoads, useIsOnTop } from '@/ui/pages'
import { useNotifier } from '@/ui/state'

const PortalDrawer = lazyScreen(() => import('@/ui/portal').then(m => m.PortalDrawer))

interface PortalMenuProps {
  /** Null until it is opened for the first time: its code is loaded then. */
  isOpen: boolean | null
  setOpen: (isOpen: boolean | null) => void
}

export function PortalMenu({ isOpen, setOpen }: PortalMenuProps) {
  const snackbars = useNotifier(snackbarsProvider)
  // A notification may have put a page on top, which the drawer would cover.
  const isOnTop = useIsOnTop()
  if (isOpen === null) return null
  const giveUp = () => {
    setOpen(null)
    snackbars.show('Menu Portal Santri belum dapat dibuka. Periksa koneksi internet Anda, lalu coba lagi.')
  }
  return (
    <FailureGuard onFailure={giveUp}>
      <Suspense>
        <PortalDrawer open={isOpen && isOnTop} onClose={() => setOpen(false)} />
      </Suspense>
    </FailureGuard>
  )
}

/** Keeps the home screen working when the drawer's code cannot be loaded. */
class FailureGuard extends Component<{ onFailure: () => void; children: ReactNode }, { failed: boolean }> {
  override state = { failed: false }

  static getDerivedStateFromError() {
    return { failed: true }
  }

  override componentDidCatch(error: unknown) {
    console.warn(`⚠️ [Portal] ${error}`)
    retryFailedLoads()
    this.props.onFailure()
  }

  override render() {
    return this.state.failed ? null : this.props.children
  }
}
