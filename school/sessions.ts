import { sign, verify } from 'hono/jwt'
import type { Account } from './data/accounts'

export interface Session {
  id: string
  account: Account
  role: string
  permissions: string[]
}

interface Claims {
  sub: string
  sid: string
  role: string
  use: 'access' | 'refresh'
  /** How often the session had been renewed when this token was issued. */
  turn: number
  /** How often the account's password had been changed when the session began. */
  password: number
  exp: number
}

const refreshDays = 30
const olderAccessSeconds = 300

/**
 * Signed tokens that outlive a restart of the school: only what was revoked is kept in memory.
 * A refresh token is spent as soon as a token of its successor has been used, not when the successor is
 * issued: an answer that was lost on the way must not sign anybody out.
 */
export class Sessions {
  accessSeconds = 7 * 24 * 3600
  readonly #revoked = new Set<string>()
  readonly #turns = new Map<string, number>()
  /** By account: how often its password was changed, and the session that did it last. */
  readonly #passwords = new Map<string, { changes: number; changedBy: string }>()

  constructor(
    private readonly now: () => Date,
    private readonly accounts: readonly Account[],
    private readonly secret: string,
  ) {}

  issue(account: Account, role: string, id: string = crypto.randomUUID()) {
    const password = this.#passwords.get(account.id)?.changes ?? 0
    return this.#issue({ sub: account.id, sid: id, role, turn: this.#turns.get(id) ?? 0, password })
  }

  async open(token: string): Promise<Session | null> {
    const claims = await this.#read(token, 'access')
    return claims && this.#sessionOf(claims)
  }

  /** New tokens for a refresh token, in the wanted role when the account holds it. */
  async renew(token: string, wantedRole?: string) {
    const claims = await this.#read(token, 'refresh')
    const account = claims && this.#sessionOf(claims)?.account
    if (!account || claims.turn < (this.#turns.get(claims.sid) ?? 0)) return null
    const role = account.assignments.find(assignment => assignment.role === wantedRole)?.role ?? claims.role
    return this.#issue({ ...claims, role, turn: claims.turn + 1 })
  }

  revoke(id: string) {
    this.#revoked.add(id)
  }

  /** A changed password leaves only the session in which it was changed. */
  endOthers({ id, account }: Session) {
    const { changes = 0 } = this.#passwords.get(account.id) ?? {}
    this.#passwords.set(account.id, { changes: changes + 1, changedBy: id })
  }

  async #issue(claims: Omit<Claims, 'use' | 'exp'>) {
    const seconds = Math.floor(this.now().getTime() / 1000)
    const token = (use: Claims['use'], lifetime: number) =>
      sign({ ...claims, use, exp: seconds + lifetime, jti: crypto.randomUUID() }, this.secret, 'HS256')
    const isOlder = this.accounts.some(({ id, isOlder }) => id === claims.sub && isOlder)
    return {
      token: await token('access', isOlder ? olderAccessSeconds : this.accessSeconds),
      refreshToken: await token('refresh', refreshDays * 24 * 3600),
    }
  }

  async #read(token: string, use: Claims['use']): Promise<Claims | null> {
    // The school's clock decides about the expiry, not the machine's.
    const payload = await verify(token, this.secret, { alg: 'HS256', exp: false }).catch(() => null)
    const claims = payload as unknown as Claims | null
    if (!claims || claims.use !== use || this.#revoked.has(claims.sid)) return null
    const { changes = 0, changedBy } = this.#passwords.get(claims.sub) ?? {}
    if (claims.password < changes && claims.sid !== changedBy) return null
    return claims.exp * 1000 > this.now().getTime() ? claims : null
  }

  #sessionOf(claims: Claims): Session | null {
    const account = this.accounts.find(candidate => candidate.id === claims.sub)
    const assignment = account?.assignments.find(candidate => candidate.role === claims.role)
    if (!account || !assignment) return null
    if (claims.use === 'access' && claims.turn > (this.#turns.get(claims.sid) ?? 0))
      this.#turns.set(claims.sid, claims.turn)
    return { id: claims.sid, account, role: claims.role, permissions: assignment.permissions }
  }
}
