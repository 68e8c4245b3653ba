// For the desks: `staff-pass` tells who may open one, `prayer` has the panel that starts a prayer, and `pieces`
// the title bar that all attendance screens share.
import { lazy } from 'react'

export const ActivityPickerScreen = lazy(() =>
  import('./picker/ActivityPickerScreen').then(m => ({ default: m.ActivityPickerScreen })),
)
export const ActivityScheduleScreen = lazy(() =>
  import('./schedule/ActivityScheduleScreen').then(m => ({ default: m.ActivityScheduleScreen })),
)
export const SoundSettingsScreen = lazy(() =>
  import('./sound-settings/SoundSettingsScreen').then(m => ({ default: m.SoundSettingsScreen })),
)
export const AttendanceScanScreen = lazy(() =>
  import('./desk/AttendanceScanScreen').then(m => ({ default: m.AttendanceScanScreen })),
)
export const AttendanceHistoryScreen = lazy(() =>
  import('./history/AttendanceHistoryScreen').then(m => ({ default: m.AttendanceHistoryScreen })),
)
