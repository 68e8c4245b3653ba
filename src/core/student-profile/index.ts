export {
  ProfileForbiddenException,
  ProfileOfflineException,
  SantriNotFoundException,
  SantriProfileRepository,
} from './fetch'
export { type ProfileStage, santriProfileProvider } from './notifier'
export { parseSantriProfileRecord, type SantriProfileRecord, type StatusSaatIni } from './record'
