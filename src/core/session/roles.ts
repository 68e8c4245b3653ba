import { normalizeRoleText, roleKeyOf } from './role-names'
import type { UserModel } from './user'

type MaybeUser = UserModel | null | undefined

/** What decides who sees a menu. */
export interface MenuVisibility {
  readonly menuKey: string | null
  readonly isActive: boolean | null
  readonly visibleRoles: string | null
}

export function isSuperAdmin(user: MaybeUser): boolean {
  if (!user) return false
  return (
    /^super_?admin$/.test(roleKeyOf(user.role)) || /super_?admin/.test(normalizeRoleText(user.roleId ?? ''))
  )
}

export function isStudentOrGuardian(user: MaybeUser): boolean {
  return !!user && ['santri', 'siswa', 'wali_santri', 'wali_siswa'].includes(roleKeyOf(user.role))
}

/** Roles that see each other's menus. */
const kin = [
  ['santri', 'siswa'],
  ['wali_santri', 'wali_siswa'],
  ['admin', 'admin_lembaga', 'admin_smk'],
]

export function isMenuVisibleFor(
  isActive: boolean | null,
  user: MaybeUser,
  visibleRoles: string | null,
): boolean {
  if (!user || isActive !== true) return false
  if (isSuperAdmin(user)) return true
  const allowed = new Set((visibleRoles ?? '').split(',').map(normalizeRoleText).filter(Boolean))
  const role = roleKeyOf(user.role)
  const names = [role, normalizeRoleText(user.roleId ?? ''), ...(kin.find(each => each.includes(role)) ?? [])]
  if (role === 'pengurus_asrama') names.push('role-pengurus-asrama')
  return names.some(name => allowed.has(name))
}

export function canOpenPortal(user: MaybeUser, menus: readonly MenuVisibility[]): boolean {
  if (!isStudentOrGuardian(user)) return false
  const portal = menus.find(menu => menu.menuKey === 'portal_santri')
  return !portal || isMenuVisibleFor(portal.isActive ?? true, user, portal.visibleRoles)
}

/** A permission is an action and a resource: "create:absensi_kegiatan". */
export function hasPermission(user: MaybeUser, permission: string): boolean {
  if (!user) return false
  return isSuperAdmin(user) || ['*', 'all', permission].some(each => user.permissions.includes(each))
}

export const canCreateKegiatanAbsensi = (user: MaybeUser) => hasPermission(user, 'create:absensi_kegiatan')
export const canUpdateKegiatanAbsensi = (user: MaybeUser) => hasPermission(user, 'update:absensi_kegiatan')
export const canDeleteKegiatanAbsensi = (user: MaybeUser) => hasPermission(user, 'delete:absensi_kegiatan')
