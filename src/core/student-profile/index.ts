export {
  ProfileForbiddenException,
  ProfileOfflineException,
  profileErrorText,
  SantriNotFoundException,
  SantriProfileRepository,
} from './fetch'
export { type ProfileStage, SantriProfileNotifier, santriProfileProvider } from './notifier'
export { parseSantriProfileRecord, type SantriProfileRecord, type StatusSaatIni } from './record'
