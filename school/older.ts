import type { Account } from './data/accounts'
import { type Fields, isFields } from './fields'
import type { SchoolContext } from './http'
import { inSnakeCase } from './wire'

/** The name of a role on an older server. */
export const olderRole = (role: string) => (role === 'wali_santri' ? 'wali_siswa' : role)

const olderRoleName = (name: unknown) => (name === 'Wali Santri' ? 'Wali Siswa' : name)

/** Rewrites an answer in the form of an older server, for the accounts that are served by one. */
export async function answerAsOlder(c: SchoolContext, accounts: readonly Account[]): Promise<void> {
  const write = spellings[c.req.path]
  const asks = c.get('session')?.account
  if (!write || !c.res.ok || (asks && !asks.isOlder)) return
  const answer: unknown = await c.res.clone().json()
  if (!isFields(answer)) return
  // At sign-in there is no session yet, so the answer itself names the account.
  const signsIn = isFields(answer.user) ? answer.user.id : null
  const account = asks ?? accounts.find(({ id }) => id === signsIn)
  if (account?.isOlder) c.res = new Response(JSON.stringify(write(answer)), c.res)
}

const spellings: Readonly<Record<string, (answer: Fields) => Fields>> = {
  '/auth/login': ({ token, user, ...answer }) => ({ ...answer, accessToken: token, user: olderUser(user) }),
  '/auth/me': ({ user }) => olderUser(user),
  '/auth/switch-role': ({ token, refreshToken }) => ({ accessToken: token, refreshToken }),
  '/portal-santri': ({ daftarAnak, data, ...answer }) => ({
    ...answer,
    ...(isFields(data) && { data: withoutSums(data) }),
    daftarAnak: fieldsIn(daftarAnak).map(({ nama_lengkap, jenis_kelamin, ...child }) => ({
      ...child,
      namaLengkap: nama_lengkap,
      jenisKelamin: jenis_kelamin,
    })),
  }),
  '/sync/download': ({ data, ...answer }) => {
    const modules = isFields(data) ? data : {}
    const snakeCased = ['students', 'guests', 'notifications'].filter(name => name in modules)
    return {
      ...answer,
      data: {
        ...modules,
        ...Object.fromEntries(snakeCased.map(name => [name, fieldsIn(modules[name]).map(inSnakeCase)])),
        ...('exitPermits' in modules && { exitPermits: fieldsIn(modules.exitPermits).map(olderPermit) }),
      },
    }
  },
}

/** An older server sends the lists without their totals. */
function withoutSums({ absensi, pelanggaran, tagihan, ...data }: Fields): Fields {
  const listsIn = (part: unknown) => {
    const { ringkasan: _, summary: __, ...lists } = isFields(part) ? part : {}
    return lists
  }
  return { ...data, absensi: listsIn(absensi), pelanggaran: listsIn(pelanggaran), tagihan: listsIn(tagihan) }
}

function olderUser(user: unknown): Fields {
  const { id, name, role, assignments, permissions: _, ...more } = isFields(user) ? user : {}
  const held = fieldsIn(assignments)
  return {
    ...inSnakeCase(more),
    user_id: id,
    full_name: name,
    role: olderRoleName(held.find(each => each.role_slug === role)?.role_name),
    roles: held.map(each => olderRoleName(each.role_name)),
    assignments: held.map(each => ({
      roleId: each.role_id,
      roleName: olderRoleName(each.role_name),
      lembagaId: each.lembaga_id,
      lembagaName: each.lembaga_name,
      permissions: each.permissions,
    })),
  }
}

const olderPermit = ({ studentId, studentName, studentKamar, studentNoInduk: _, ...permit }: Fields) => ({
  ...inSnakeCase(permit),
  student: { id: studentId, nama_lengkap: studentName, kamar: studentKamar },
})

const fieldsIn = (list: unknown): Fields[] => (Array.isArray(list) ? list.filter(isFields) : [])
