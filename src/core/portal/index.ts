export { apiErrorText } from '@/core/api/contract'
export { asJsonMap, type JsonMap, textOr } from '@/core/json'
export {
  fetchProfileBundle,
  parseProfileBundle,
  type SantriProfileBundle,
} from './bundle'
export { type ChildChip, childChipsOf } from './child-chips'
export { fetchEvidence, photosIn } from './evidence'
export { FAMILY_PATIENCE_MS, FamilyRecords, familyNewsProvider } from './family-records'
export {
  currentUserIdProvider,
  ProfileBundleNotifier,
  SelectedChildNotifier,
  santriProfileBundleProvider,
  selectedChildProvider,
} from './notifier'
export { isPermitBack, isPermitOut } from './permits'
export {
  childProfilesOf,
  classLabelOf,
  currentProfileOf,
  isFemaleProfile,
  nameIn,
  normaliseProfile,
  roomLabelOf,
  type StudentProfile,
} from './profile'
export {
  hasHaidSection,
  isStillActive,
  izinListOf,
  kesehatanListOf,
  pelanggaranLogsOf,
  portalSectionsOf,
  prestasiListOf,
  scanTimeText,
  tugasListOf,
} from './records'
export { BagianPortal, type EvidenceRef, portalSectionRecords } from './sections'
