import { roleKeyOf } from '@/core/session/role-names'
import { isStaffOrGuard, isStudentOrGuardian } from '@/core/session/roles'
import type { UserModel } from '@/core/session/user'

/** Who sees the records of all students, and which further role lets them look at their own child's too. */
export interface Audience {
  readonly isStaff: (user: UserModel) => boolean
  readonly hasOwnRecords: (roleKey: string) => boolean
}

export const isGuardianRoleName = (roleKey: string): boolean =>
  ['wali_santri', 'wali_siswa'].includes(roleKey)
const isStudentRoleName = (roleKey: string) => ['santri', 'siswa'].includes(roleKey)

/** Whoever does not work as a student or guardian now. */
export const byActiveRole: Audience = { isStaff: () => true, hasOwnRecords: isGuardianRoleName }

/** Only who has a post among their roles: teachers, guards, administrators … */
export const byAnyRole: Audience = {
  isStaff: isStaffOrGuard,
  hasOwnRecords: key => isGuardianRoleName(key) || isStudentRoleName(key),
}

/** Students and guardians see their own records alone, whatever else they are. */
export function viewsOf(user: UserModel | null, audience: Audience) {
  const isStaff = !!user && !isStudentOrGuardian(user) && audience.isStaff(user)
  return { isStaff, hasBoth: isStaff && user.roles.map(roleKeyOf).some(audience.hasOwnRecords) }
}
