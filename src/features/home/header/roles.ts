interface RoleLook {
  readonly label: string
  readonly colour: string
}

const staff = '#0D47A1'
const administration = '#6200EA'

const looks: Readonly<Record<string, RoleLook>> = {
  santri: { label: 'Santri', colour: '#286958' },
  siswa: { label: 'Santri', colour: '#286958' },
  wali_santri: { label: 'Wali Santri', colour: '#765A1B' },
  wali_siswa: { label: 'Wali Santri', colour: '#765A1B' },
  satpam: { label: 'Satpam', colour: '#BA1A1A' },
  security: { label: 'Satpam', colour: '#BA1A1A' },
  guru: { label: 'Guru', colour: '#00796B' },
  pengurus: { label: 'Pengurus', colour: staff },
  pengurus_asrama: { label: 'Pengurus Asrama', colour: staff },
  pengurus_harian: { label: 'Pengurus Harian', colour: staff },
  ubudiyah: { label: 'Ubudiyah', colour: staff },
  admin: { label: 'Admin', colour: administration },
  admin_lembaga: { label: 'Admin Lembaga', colour: administration },
  admin_smk: { label: 'Admin SMK', colour: administration },
  super_admin: { label: 'Super Admin', colour: administration },
  kasir: { label: 'Kasir', colour: '#E65100' },
}

const lookOf = (role: string) => (Object.hasOwn(looks, role) ? looks[role] : undefined)

/** A role that the school added is named by its key: "tim_dapur" is "Tim Dapur". */
export function roleLabel(role: string): string {
  const key = role.toLowerCase()
  const words = key.split('_').map(word => word.slice(0, 1).toUpperCase() + word.slice(1))
  return lookOf(key)?.label ?? words.join(' ')
}

export const roleColor = (role: string): string => lookOf(role.toLowerCase())?.colour ?? '#455A64'
