export { AbsensiModel, KegiatanAbsensiModel } from './attendance'
export { PelanggaranModel, ViolationRuleModel } from './discipline'
export { PostModel, PostScheduleModel, ScheduleModel, ShiftModel, SpecialTaskModel } from './duty-plan'
export { BukuTamuModel, IzinKeluarModel } from './gate'
export { ActivityLogModel, AttendanceModel, PatrolModel, ScreenTimeLogModel } from './guards'
export { MobileMenuConfigModel, NotificationModel } from './inbox'
export type { Model, RecordOf } from './model'
export {
  isAtSchool,
  PenerimaBeasiswaModel,
  PrestasiModel,
  RiwayatJabatanModel,
  SantriModel,
} from './students'
