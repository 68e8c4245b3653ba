// What a desk is made of, also one that knows faces:
// - `staff-pass` tells who may open it, `picker/rules` which activity comes first;
// - `today` reads who was recorded today, `rules` picks out who has attended the activity;
// - `prayer` has one notifier for each prayer, which knows when it began: pass its `at(now)` to `decideScan` and
//   show its panel, `compact` over a camera;
// - `decideScan` in `rules` answers to a student, `newAttendance` makes the record to be stored;
// - `desk/attendance-desk` receives each `Arrival`, by card or by the camera of `desk/face-arrivals`;
// - `desk/results` turns the answer into texts, or a `storeFailure` when the record could not be stored.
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
export const MultiFaceAbsensiScreen = lazyScreen(() =>
  import('./multi-face/MultiFaceAbsensiScreen').then(m => m.MultiFaceAbsensiScreen),
)
