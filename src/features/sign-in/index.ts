import { lazy } from 'react'

export const LoginScreen = lazy(() => import('./LoginScreen').then(m => ({ default: m.LoginScreen })))
export const AktivasiScreen = lazy(() =>
  import('./AktivasiScreen').then(m => ({ default: m.AktivasiScreen })),
)
