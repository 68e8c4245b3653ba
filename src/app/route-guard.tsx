import Lock from '@mui/icons-material/Lock'
import { dashboardProvider } from '@/core/dashboard'
import { authNotifierProvider } from '@/core/session/auth'
import type { Container } from '@/core/state'
import { buildRoute, hasScreen, menuKeyOf } from '@/routes'
import { snackbarsProvider } from '@/ui/overlays'
import { type PageLocation, pageStackProvider, type RouteTable } from '@/ui/pages'
import { paletteColour } from '@/ui/theme'
import { isPublicPath, mayOpen } from './access'
import { NotBuiltYet } from './NotBuiltYet'

const log = (line: string) => console.debug(`[NAVIGATOR] ${line}`)

export function appRoutes(container: Container): RouteTable {
  return {
    build: buildRoute,
    has: hasScreen,
    allows: path => {
      const { user } = container.get(authNotifierProvider)
      return !!user && mayOpen(path, user, container.get(dashboardProvider).menuConfigs, menuKeyOf)
    },
    redirect: location => redirectGuard(container, location),
    notFound: <NotBuiltYet />,
  }
}

/** Where to go instead of a location that this person may not open now; none lets them in. */
export async function redirectGuard(container: Container, { path }: PageLocation): Promise<string | null> {
  const { user } = container.get(authNotifierProvider)
  log(`🚀 Redirect check - path: ${path}, authenticated: ${!!user}`)
  if (!user) return path === '/login' || path === '/aktivasi' ? null : '/login'
  if (path === '/login') return '/'
  if (isPublicPath(path)) return null

  await container.get(dashboardProvider.notifier).menusLoaded
  const now = container.get(authNotifierProvider).user
  if (now?.id !== user.id || now.role !== user.role)
    return redirectGuard(container, { path, query: new URLSearchParams() })
  if (mayOpen(path, user, container.get(dashboardProvider).menuConfigs, menuKeyOf)) return null
  if (path !== '/portal-santri') {
    log(`⛔ Access denied to ${path} for role: ${user.role}. Redirecting to /`)
    container.get(snackbarsProvider.notifier).show({
      text: 'Akses Ditolak: Anda tidak memiliki izin untuk halaman ini',
      icon: <Lock fontSize="small" />,
      colour: paletteColour('error'),
      durationMs: 3000,
    })
  }
  return '/'
}

/** Looks again at what is open whenever somebody signs in or out, or works in another role. */
export function recheckOnSessionChange(container: Container, signal: AbortSignal): void {
  const who = () => {
    const { user } = container.get(authNotifierProvider)
    return user && `${user.id} ${user.role}`
  }
  let before = who()
  const unwatch = container.sub(authNotifierProvider, () => {
    const after = who()
    if (after === before) return
    before = after
    queueMicrotask(() => container.get(pageStackProvider.notifier).recheck())
  })
  signal.addEventListener('abort', unwatch)
}
