import { menuRoutes } from '@/core/menus/menu-routes'
import { normalizeRoleText } from '@/core/session/role-names'
import {
  canOpenPortal,
  isMenuVisibleFor,
  isStudentOrGuardian,
  isSuperAdmin,
  type MenuVisibility,
} from '@/core/session/roles'
import type { UserModel } from '@/core/session/user'

/** These need no menu. The settings among them concern this device only. */
const publicPaths = ['/', '/login', '/aktivasi', '/profile', '/absensi/hemat-kuota', '/pengaturan-notifikasi']

export const isPublicPath = (location: string): boolean => publicPaths.includes(pathOf(location))

/** Decides whether this person may open a path whose menu key is `menuKey`, by the menus of the active role. */
export function mayOpen(
  path: string,
  user: UserModel,
  menus: readonly MenuVisibility[],
  menuKeyOf: (path: string) => string | null,
): boolean {
  if (isPublicPath(path)) return true
  if (path === '/portal-santri') return canOpenPortal(user, menus)
  if (path === '/pelanggaran' && isStudentOrGuardian(user)) return false
  if (isSuperAdmin(user)) return true
  const menuKey = menuKeyOf(path)
  if (!menuKey) return true
  if (path === '/activity') return !isStudentOrGuardian(user) && normalizeRoleText(user.role) !== 'kasir'

  const first = (key: string) => menus.find(menu => menu.menuKey === key)
  const accepted = acceptedKeys(path, menuKey, menuKeyOf).map(first)
  if (menuKey === 'absensi_multi_face' && !first(menuKey)) accepted.push(first('absensi_siswa'))
  return accepted.some(menu => menu && isMenuVisibleFor(menu.isActive ?? true, user, menu.visibleRoles))
}

/**
 * The menus that open a path. Whoever sees a tile may open its page and the pages behind it, so a line in
 * `menuRoutes` also grants access: it opens a page to everybody who sees the tile.
 */
function acceptedKeys(path: string, menuKey: string, menuKeyOf: (path: string) => string | null): string[] {
  const leading = Object.keys(menuRoutes).filter(key => {
    const target = pathOf(menuRoutes[key] ?? '')
    return target === path || menuKeyOf(target) === menuKey
  })
  // Whoever takes attendance may set the sounds of the desk.
  const parent =
    path === '/absensi/pengaturan-suara' ? acceptedKeys('/absensi', 'absensi_siswa', menuKeyOf) : []
  // Whoever has violations among the menus may read them; only staff record them.
  const recording = path === '/riwayat_pelanggaran' ? ['pelanggaran'] : []
  return [...new Set([menuKey, ...leading, ...parent, ...recording])]
}

const pathOf = (location: string) => location.split('?', 1)[0] ?? ''
