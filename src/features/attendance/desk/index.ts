import { lazy } from 'react'

export const AttendanceScanScreen = lazy(() =>
  import('./AttendanceScanScreen').then(m => ({ default: m.AttendanceScanScreen })),
)
