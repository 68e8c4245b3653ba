import { roleKeyOf } from '@/core/session/role-names'
import { isStudentOrGuardian } from '@/core/session/roles'
import type { UserModel } from '@/core/session/user'

/** Tells which roles let staff also see the records of their own child, or their own. */
export type Audience = (roleKey: string) => boolean

const isGuardianRoleName = (roleKey: string) => ['wali_santri', 'wali_siswa'].includes(roleKey)
export const isStudentRoleName = (roleKey: string): boolean => ['santri', 'siswa'].includes(roleKey)

export const byGuardianRole: Audience = isGuardianRoleName
export const byAnyRole: Audience = key => isGuardianRoleName(key) || isStudentRoleName(key)

/** Students and guardians see only their own records, whatever else they are. Everybody else sees all records. */
export function viewsOf(user: UserModel | null, hasOwnRecords: Audience) {
  const isStaff = !!user && !isStudentOrGuardian(user)
  return { isStaff, hasBoth: isStaff && user.roles.map(roleKeyOf).some(hasOwnRecords) }
}
