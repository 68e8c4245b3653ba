import { lazyScreen } from '@/ui/pages'

export const LoginScreen = lazyScreen(() => import('./LoginScreen').then(m => m.LoginScreen))
export const AktivasiScreen = lazyScreen(() => import('./AktivasiScreen').then(m => m.AktivasiScreen))
