// For the desks: `staff-pass` tells who may open one, `prayer` has the panel that starts a prayer, and `pieces`
// the title bar that all attendance screens share.
import { lazyScreen } from '@/ui/pages'

export const ActivityPickerScreen = lazyScreen(() =>
  import('./picker/ActivityPickerScreen').then(m => m.ActivityPickerScreen),
)
export const ActivityScheduleScreen = lazyScreen(() =>
  import('./schedule/ActivityScheduleScreen').then(m => m.ActivityScheduleScreen),
)
export const SoundSettingsScreen = lazyScreen(() =>
  import('./sound-settings/SoundSettingsScreen').then(m => m.SoundSettingsScreen),
)
export const AttendanceScanScreen = lazyScreen(() =>
  import('./desk/AttendanceScanScreen').then(m => m.AttendanceScanScreen),
)
export const AttendanceHistoryScreen = lazyScreen(() =>
  import('./history/AttendanceHistoryScreen').then(m => m.AttendanceHistoryScreen),
)
