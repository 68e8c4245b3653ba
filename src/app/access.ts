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

/** Open to everybody who is signed in; the settings among them are those of one's own device. */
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
 * Several menus lead to one page, and several pages belong to one menu: whoever sees a tile may open its page
 * and the pages behind it. So the table of tiles grants pages too: a line there opens one to all who see the tile.
 */
function acceptedKeys(path: string, menuKey: string, menuKeyOf: (path: string) => string | null): string[] {
  const leading = Object.keys(menuRoutes).filter(key => {
    const target = pathOf(menuRoutes[key] ?? '')
    return target === path || menuKeyOf(target) === menuKey
  })
  // How a desk sounds is set by those who take attendance at it.
  const parent =
    path === '/absensi/pengaturan-suara' ? acceptedKeys('/absensi', 'absensi_siswa', menuKeyOf) : []
  // Whoever has violations among the menus may read them; only staff record them.
  const recording = path === '/riwayat_pelanggaran' ? ['pelanggaran'] : []
  return [...new Set([menuKey, ...leading, ...parent, ...recording])]
}

const pathOf = (location: string) => location.split('?', 1)[0] ?? ''
