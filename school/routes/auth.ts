/*
 * Signs accounts in and out, renews tokens, switches the active role and changes passwords. Login
 * starts a session in the account's first assignment, and switching issues new tokens for another
 * one. The handlers check the request and shape the answer, while the shared sessions object
 * issues, renews and ends sessions. Everything that acts on the current user reads the session
 * from the request context, so it must have been set there beforehand.
 */
import { Hono } from 'hono'
import type { Account } from '../data/accounts'
import { roles } from '../data/roles'
import { Refusal, textOf } from '../fields'
import { fieldsOf, type Routes, type SchoolEnv } from '../http'
import { olderRole } from '../older'
import type { Session } from '../sessions'

/**
 * A role absent from the roles table gives an undefined id and name, and those keys then vanish
 * from the JSON.
 */
const assignmentsOf = (account: Account) =>
  account.assignments.map(({ role, institution, permissions }) => ({
    role_id: roles[role]?.id,
    role_slug: role,
    role_name: roles[role]?.name,
    lembaga_id: 'lembaga-1',
    lembaga_name: institution,
    permissions,
  }))

/**
 * Accepts either a session or an account joined with one assignment, so login and /auth/me answer
 * in the same shape. role and permissions belong to the active role; roles and assignments list
 * everything the account holds.
 */
const userOf = ({ account, role, permissions }: Omit<Session, 'id'>) => ({
  id: account.id,
  name: account.name,
  email: account.email,
  username: account.username,
  role,
  role_id: roles[role]?.id,
  basicSalary: account.baseSalary,
  photoUrl: null,
  phoneNumber: account.phone,
  roles: account.assignments.map(assignment => assignment.role),
  assignments: assignmentsOf(account),
  permissions,
})

export const auth: Routes = ({ accounts, sessions }) =>
  new Hono<SchoolEnv>()
    .post('/auth/login', async c => {
      const body = await fieldsOf(c)
      const identifier = textOf(body.email).trim().toLowerCase()
      // One input serves as username, email, phone or nis. Only the input is lowercased, so the
      // stored values must already be in lower case to match.
      const account = accounts.find(
        ({ username, email, phone, nis }) =>
          identifier !== '' && [username, email, phone, nis].includes(identifier),
      )
      const first = account?.assignments[0]
      // An account that hasn't been activated has no password and must be stopped by the first
      // test, or a request without a password would equal it. Every failure gives the same
      // message.
      if (!account?.password || !first || account.password !== body.password)
        throw new Refusal(401, 'Username atau password salah.')
      return c.json({
        success: true,
        ...(await sessions.issue(account, first.role)),
        user: userOf({ account, ...first }),
      })
    })

    .post('/auth/refresh', async c => {
      const { refreshToken } = await fieldsOf(c)
      const renewed = await sessions.renew(textOf(refreshToken), c.req.header('x-active-role'))
      if (!renewed) throw new Refusal(401, 'Sesi Anda telah berakhir. Silakan masuk kembali.')
      return c.json({ accessToken: renewed.token, refreshToken: renewed.refreshToken })
    })

    .get('/auth/me', c => c.json({ user: userOf(c.get('session')) }))

    .post('/auth/switch-role', async c => {
      const { account, id } = c.get('session')
      const wanted = textOf((await fieldsOf(c)).role)
        .trim()
        .toLowerCase()
        .replaceAll(' ', '_')
      // Older accounts name their roles differently. The request is compared with that older name,
      // but the tokens are issued for assignment.role, the name used on the server. Input such as
      // "Some Role" is first turned into "some_role".
      const nameOf = (role: string) => (account.isOlder ? olderRole(role) : role)
      const assignment = account.assignments.find(({ role }) => nameOf(role) === wanted)
      if (!assignment) throw new Refusal(403, 'Anda tidak memiliki peran tersebut.')
      // Unlike at login, the id of the current session is passed along with the new role.
      return c.json({
        success: true,
        ...(await sessions.issue(account, assignment.role, id)),
        assignments: assignmentsOf(account),
        permissions: assignment.permissions,
      })
    })

    .post('/auth/logout', c => {
      sessions.revoke(c.get('session').id)
      return c.body(null, 204)
    })

    .patch('/auth/change-password', async c => {
      const session = c.get('session')
      const { account } = session
      const { currentPassword, newPassword } = await fieldsOf(c)
      if (currentPassword !== account.password) throw new Refusal(422, ['Password saat ini salah.'])
      if (textOf(newPassword).length < 8) throw new Refusal(422, ['Password baru minimal 8 karakter.'])
      account.password = textOf(newPassword)
      // Comes after both checks, so a refused change leaves the other sessions alone.
      sessions.endOthers(session)
      return c.json({ success: true })
    })

    .post('/auth/register-device', async c => {
      const { fcmToken } = await fieldsOf(c)
      if (!textOf(fcmToken)) throw new Refusal(422, ['fcmToken wajib diisi.'])
      return c.json({ success: true })
    })
