export { PrayerSessionPanel } from './PrayerSessionPanel'
export { forgivenAtom, PrayerSessionNotifier } from './prayer-session'
