import type { Context, Hono, MiddlewareHandler } from 'hono'
import { type Fields, isFields, Refusal } from './fields'
import type { School } from './school'
import type { Session } from './sessions'

export type SchoolEnv = { Variables: { session: Session } }
export type SchoolContext = Context<SchoolEnv>

/** The routes of one feature. What a feature keeps for itself lives in this function and ends with a reset. */
export type Routes = (school: School) => Hono<SchoolEnv>

export const notFound = (what: string) => new Refusal(404, `${what} tidak ditemukan.`)

export const hasRole = (session: Session, roles: readonly string[]) =>
  session.role === 'super_admin' || roles.includes(session.role)

export const allow =
  (...roles: string[]): MiddlewareHandler<SchoolEnv> =>
  async (c, next) => {
    if (!hasRole(c.get('session'), roles)) throw new Refusal(403, 'Anda tidak memiliki akses ke fitur ini.')
    await next()
  }

export const permit =
  (permission: string): MiddlewareHandler<SchoolEnv> =>
  async (c, next) => {
    const { permissions } = c.get('session')
    if (!permissions.includes('*') && !permissions.includes(permission))
      throw new Refusal(403, 'Anda tidak memiliki izin untuk tindakan ini.')
    await next()
  }

/** The request's JSON object. */
export async function fieldsOf(c: Context): Promise<Fields> {
  const body: unknown = await c.req.json().catch(() => null)
  if (!isFields(body)) throw new Refusal(400, 'Isi permintaan bukan objek JSON.')
  return body
}
