/** Lower case, without blanks at the ends, and "_" for those between: "Pengurus Asrama" is "pengurus_asrama". */
export function roleKeyOf(text: string): string {
  return text.toLowerCase().trim().replace(/\s/g, '_')
}

export function normalizeRoleText(text: string): string {
  return text.toLowerCase().trim()
}

const UUID = /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/

export function looksLikeRoleId(text: string): boolean {
  const id = normalizeRoleText(text)
  return /^role[-_]/.test(id) || UUID.test(id) || /^\d+$/.test(id)
}

/**
 * For each role key, what the server's identifier and name of the role look like. The first row that matches decides.
 */
const canonicalRoles: [key: string, id: RegExp, name: RegExp][] = [
  ['super_admin', /super_?admin/, /super ?admin/],
  // "Pengurus" contains "guru", but is another role. With a lookbehind no iPhone before iOS 16.4 would open the app.
  ['guru', /^(role-)?guru$/, /(^|[^n])guru/],
  ['admin_smk', /admin[_-]smk/, /admin smk/],
  ['admin_lembaga', /admin[_-]lembaga/, /admin lembaga/],
  ['admin', /admin/, /^admin$/],
  ['satpam', /satpam|security/, /satpam|keamanan/],
  ['kasir', /kasir/, /^kasir$|bendahara/],
  ['ubudiyah', /ubudiyah/, /ubudiyah/],
  ['pengurus_asrama', /asrama/, /asrama/],
  ['pengurus_harian', /pengurus_harian/, /pengurus harian/],
  ['wali_santri', /wali/, /wali/],
  ['santri', /santri|siswa/, /^(santri|siswa)$/],
  ['pengurus', /pengurus/, /pengurus/],
]

/** The role key for what the server calls a role. */
export function canonicalRole(roleName: string, roleId: string): string {
  const name = normalizeRoleText(roleName)
  const id = normalizeRoleText(roleId)
  const known = canonicalRoles.find(([, ofId, ofName]) => ofId.test(id) || ofName.test(name))
  return known?.[0] ?? (roleKeyOf(name) || id || 'pengurus')
}
