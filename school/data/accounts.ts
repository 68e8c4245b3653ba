export interface Assignment {
  role: string
  institution: string
  permissions: string[]
}

export interface Account {
  id: string
  name: string
  username: string
  email: string
  phone: string
  /** Students may sign in with their number. */
  nis?: string
  /** Absent until a guardian has activated the account. */
  password?: string
  /** The first one is active after sign-in. */
  assignments: Assignment[]
  /** Students whose records this person may see: a guardian's children, or the student. */
  students: string[]
  baseSalary: number
  /** Served as by an older server: with other spellings, and with tokens that end soon. */
  isOlder?: boolean
}

export const demoPassword = 'demo-selvagra'
export const activation = { phone: '081234567890', code: '123456' }

const schedule = ['create:absensi_kegiatan', 'update:absensi_kegiatan', 'delete:absensi_kegiatan']

const people: [
  username: string,
  name: string,
  roles: Record<string, string[]>,
  more?: Partial<Pick<Account, 'nis' | 'students' | 'baseSalary' | 'isOlder'>>,
][] = [
  ['pengurus', 'Hasan Basri', { pengurus: schedule.slice(0, 2) }],
  ['admin', 'Nurul Hidayah', { admin: schedule }],
  ['superadmin', 'Agus Salim', { super_admin: ['*'] }],
  // The chair of the foundation: the only one who may send a student home for good.
  ['ketua', 'K.H. Mahfudz Siddiq', { super_admin: ['*', 'create:boyong'] }],
  ['guru', 'Ust. Zainal Arifin', { guru: [] }],
  ['satpam', 'Slamet Riyadi', { satpam: [] }, { baseSalary: 1_800_000 }],
  ['satpam2', 'Joko Susilo', { satpam: [] }, { baseSalary: 1_800_000 }],
  ['kasir', 'Sri Wahyuni', { kasir: [] }],
  ['ubudiyah', 'Ust. Anwar Musaddad', { ubudiyah: [] }],
  ['wali', 'Bambang Fauzan', { wali_santri: [] }, { students: ['siswa-1', 'siswa-2'] }],
  ['santri', 'Ahmad Fauzan', { santri: [] }, { nis: '240001', students: ['siswa-1'] }],
  ['rangkap', 'Ustz. Halimah', { guru: [], wali_santri: [] }, { students: ['siswa-3'] }],
  [
    'rangkap2',
    'Ust. Ridwan',
    { guru: [], wali_santri: [] },
    { students: ['siswa-5', 'siswa-6'], isOlder: true },
  ],
]

export function createAccounts(): Account[] {
  const active = people.map(([username, name, roles, more], index) => ({
    id: `user-${username}`,
    name,
    username,
    email: `${username}@selvagra.example`,
    phone: `08120000${String(index + 1).padStart(4, '0')}`,
    password: demoPassword,
    assignments: Object.entries(roles).map(([role, permissions]) => ({
      role,
      institution: 'Pondok Pesantren Selvagra',
      permissions,
    })),
    students: [],
    baseSalary: 0,
    ...more,
  }))
  const waiting = {
    id: 'user-wali-baru',
    name: 'Sutrisno',
    username: activation.phone,
    email: '',
    phone: activation.phone,
    assignments: [{ role: 'wali_santri', institution: 'Pondok Pesantren Selvagra', permissions: [] }],
    students: ['siswa-4'],
    baseSalary: 0,
  }
  return [...active, waiting]
}

export const describeAccounts = () =>
  [
    `Accounts (password: ${demoPassword})`,
    ...people.map(
      ([username, name, roles]) => `  ${username.padEnd(12)}${name}, ${Object.keys(roles).join(' + ')}`,
    ),
    `A guardian who has not activated the account yet: phone ${activation.phone}, code ${activation.code}`,
  ].join('\n')
