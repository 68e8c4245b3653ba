import { roleKeyOf } from '@/core/session/role-names'
import { isStudentOrGuardian } from '@/core/session/roles'
import type { UserModel } from '@/core/session/user'

/** Which further role lets staff look at their own child's records, too, or at their own. */
export type Audience = (roleKey: string) => boolean

const isGuardianRoleName = (roleKey: string) => ['wali_santri', 'wali_siswa'].includes(roleKey)
export const isStudentRoleName = (roleKey: string): boolean => ['santri', 'siswa'].includes(roleKey)

export const byGuardianRole: Audience = isGuardianRoleName
export const byAnyRole: Audience = key => isGuardianRoleName(key) || isStudentRoleName(key)

/** Students and guardians see their own records alone, whatever else they are; everybody else sees those of all. */
export function viewsOf(user: UserModel | null, hasOwnRecords: Audience) {
  const isStaff = !!user && !isStudentOrGuardian(user)
  return { isStaff, hasBoth: isStaff && user.roles.map(roleKeyOf).some(hasOwnRecords) }
}
