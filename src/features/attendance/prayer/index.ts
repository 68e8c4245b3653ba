export { PrayerSessionPanel } from './PrayerSessionPanel'
export { PrayerSessionNotifier } from './prayer-session'
