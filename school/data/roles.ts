/** Ids and names as the school's register of roles writes them, by role key. */
export const roles: Record<string, { id: string; name: string }> = {
  super_admin: { id: 'role-superadmin', name: 'Super Admin' },
  admin: { id: 'role-admin', name: 'Admin' },
  pengurus: { id: 'role-pengurus', name: 'Pengurus' },
  guru: { id: 'role-guru', name: 'Guru' },
  satpam: { id: 'role-satpam', name: 'Satpam' },
  kasir: { id: 'role-kasir', name: 'Kasir' },
  ubudiyah: { id: 'role-ubudiyah', name: 'Ubudiyah' },
  wali_santri: { id: 'role-wali-santri', name: 'Wali Santri' },
  santri: { id: 'role-santri', name: 'Santri' },
}
