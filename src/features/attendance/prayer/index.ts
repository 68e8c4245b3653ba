export { PrayerSessionPanel } from './PrayerSessionPanel'
