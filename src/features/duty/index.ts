import { lazyScreen } from '@/ui/pages'

export const GuardDutyScreen = lazyScreen(() => import('./scan/GuardDutyScreen').then(m => m.GuardDutyScreen))
export const SpecialTaskScreen = lazyScreen(() =>
  import('./tasks/SpecialTaskScreen').then(m => m.SpecialTaskScreen),
)
