import { expect, test } from 'vitest'
import { defaultMobileMenus } from '@/core/menus'
import { menuRoutes } from '@/core/menus/menu-routes'
import { parseUser } from '@/core/session/user'
import { isStudentAtAll, type Menu, menuTileTitle, visibleMenus, worksAsStudent } from './rules'
import { menuTileStyle } from './tile-styles'

const userIn = (role: string, roles: string[] = [role]) => parseUser({ id: 'u', name: 'U', role, roles })
const menu = (menuKey: string | null, values: Partial<Menu> = {}): Menu => ({
  menuKey,
  label: 'Label',
  orderIndex: 0,
  visibleRoles: 'guru,satpam,wali_santri,santri,pengurus',
  isActive: true,
  ...values,
})
const keysFor = (role: string, menus: Menu[], showsHaidMenu = false) =>
  visibleMenus(userIn(role), menus, showsHaidMenu).map(each => each.menuKey)

test.each([
  ['a menu of the role', 'guru', menu('kegiatan'), true],
  ['one of other roles', 'kasir', menu('kegiatan'), false],
  ['one that is switched off', 'guru', menu('kegiatan', { isActive: false }), false],
  ['one that does not say whether it is on', 'guru', menu('kegiatan', { isActive: null }), true],
  ['one for nobody', 'guru', menu('kegiatan', { visibleRoles: null }), false],
  ['menstruation records, to staff', 'pengurus', menu('riwayat_haid'), true],
  ['menstruation records, to a guardian', 'wali_santri', menu('riwayat_haid'), false],
  ['a stored menu that sends students home for good', 'pengurus', menu('boyong'), false],
])('%s', (_what, role, stored, isShown) => {
  expect(keysFor(role, [stored])).toEqual(isShown ? [stored.menuKey] : [])
})

test('a guardian sees menstruation records when the chosen child has them', () => {
  expect(keysFor('wali_santri', [menu('riwayat_haid')], true)).toEqual(['riwayat_haid'])
})

test('a super admin has "Santri Boyong" first and only once', () => {
  const menus = visibleMenus(userIn('super_admin'), [menu('kasir'), menu('boyong')], false)
  expect(menus.map(each => each.label)).toEqual(['Santri Boyong', 'Label'])
  expect(visibleMenus(null, [menu('kasir')], false)).toEqual([])
})

test.each([
  [menu('kasir'), false, 'Label'],
  [menu('kasir', { label: null }), false, 'kasir'],
  [menu(null, { label: null }), false, ''],
  [menu('monitoring_anak'), false, 'Label'],
  [menu('monitoring_anak'), true, 'Info Santri'],
  [menu('riwayat_tugas'), false, 'Riwayat Santri Bertugas'],
  [menu('riwayat_izin'), false, 'Santri Izin Pulang'],
  [menu('riwayat_izin_keluar'), false, 'Santri Izin Keluar'],
  [menu('riwayat_absensi'), false, 'Riwayat Absen Kegiatan'],
  [menu('tugas_khusus'), false, 'Tugas Mingguan'],
])('the title of %o for a student: %s', (item, isStudent, title) => {
  expect(menuTileTitle(item, isStudent)).toBe(title)
})

test('a guardian who is also a student counts as a student only in the list of all menus', () => {
  const both = userIn('wali_santri', ['wali_santri', 'santri'])
  expect([worksAsStudent(both), isStudentAtAll(both)]).toEqual([false, true])
})

test('every menu that the application knows has a look of its own', () => {
  const unknown = menuTileStyle('constructor')
  expect(unknown.color).toBe('#9E9E9E')
  const keys = [...Object.keys(menuRoutes), ...defaultMobileMenus.map(({ key }) => key)]
  expect(keys.filter(key => menuTileStyle(key) === unknown)).toEqual([])
})
