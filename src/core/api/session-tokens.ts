import {
  changeSession,
  readAuthToken,
  readRefreshToken,
  readStoredUser,
  writeAuthToken,
  writeRefreshToken,
} from '@/core/session/store'
import type { Platform } from '@/platform'
import type { RequestExtras } from './contract'
import { RequestFailure } from './failure'
import { readJwtExpiry } from './jwt'
import type { Answer } from './transport'

/**
 * "refreshed": a valid token is stored, perhaps by another tab. "transientFailure": no new token this time, but the
 * session stays. "invalidSession": the school does not renew this session any more.
 */
export type TokenRefreshResult = 'refreshed' | 'transientFailure' | 'invalidSession'

const SOON_MS = 120_000
const DAY_MS = 24 * 3_600_000
const PAUSE_AFTER_FAILURE_MS = 60_000

/** Keeps the access token valid without the person noticing. */
export class SessionTokens {
  refreshInFlight: Promise<TokenRefreshResult> | null = null
  lastRefreshFailureAt: Date | null = null

  constructor(
    private readonly platform: Pick<Platform, 'secrets' | 'tabs'>,
    private readonly exchange: (refreshToken: string, role: string) => Promise<Answer>,
  ) {}

  /** The token for the next request, renewed in advance when it is about to end. */
  async forRequest({ skipProactiveRefresh }: RequestExtras): Promise<string | null> {
    const token = await readAuthToken(this.platform.secrets)
    const expiry = token && !skipProactiveRefresh ? readJwtExpiry(token) : null
    if (!expiry || this.#hasFailedLately()) return token
    const remaining = expiry.getTime() - Date.now()
    if (remaining > DAY_MS) return token
    const refresh = this.refreshTokenOnce(token).catch(() => 'transientFailure')
    if (remaining > SOON_MS || (await refresh) !== 'refreshed') return token
    return readAuthToken(this.platform.secrets)
  }

  /** At most one exchange runs; whoever asks meanwhile gets its outcome. */
  refreshTokenOnce(failedToken: string | null): Promise<TokenRefreshResult> {
    this.refreshInFlight ??= this.refreshAccessToken(failedToken).finally(() => {
      this.refreshInFlight = null
    })
    return this.refreshInFlight
  }

  /** The lock keeps other tabs and the service worker from spending the same refresh token. */
  async refreshAccessToken(failedToken: string | null): Promise<TokenRefreshResult> {
    const result = await this.platform.tabs.withLock('token-refresh', () => this.#refresh(failedToken))
    return result ?? 'transientFailure'
  }

  async #refresh(failedToken: string | null): Promise<TokenRefreshResult> {
    const { secrets } = this.platform
    const token = await readAuthToken(secrets)
    if (failedToken && token && token !== failedToken) return 'refreshed'
    const refreshToken = await readRefreshToken(secrets)
    if (!refreshToken?.trim()) return 'invalidSession'
    try {
      const user = await readStoredUser(secrets).catch(() => null)
      const answer = await this.exchange(refreshToken.trim(), String(user?.role ?? ''))
      await this.#keep(renewedTokens(answer), { token, refreshToken })
      this.lastRefreshFailureAt = null
      return 'refreshed'
    } catch (error) {
      if (!(error instanceof RequestFailure && (error.status === 401 || error.status === 403))) {
        this.lastRefreshFailureAt = new Date()
        return 'transientFailure'
      }
      // Somebody may have signed in or switched the role meanwhile: then the refusal concerns an old session.
      const now = await readAuthToken(secrets)
      return now && now !== token ? 'refreshed' : 'invalidSession'
    }
  }

  /** Replaces only tokens that have not changed since the exchange began, or it would undo a sign-out. */
  async #keep(renewed: Renewed, before: { token: string | null; refreshToken: string }): Promise<void> {
    const { secrets, tabs } = this.platform
    await changeSession(tabs, async () => {
      const refreshToken = await readRefreshToken(secrets)
      if (!refreshToken) return
      if (renewed.refreshToken && refreshToken === before.refreshToken) {
        await writeRefreshToken(secrets, renewed.refreshToken)
      }
      if ((await readAuthToken(secrets)) === before.token) await writeAuthToken(secrets, renewed.token)
    })
  }

  #hasFailedLately(): boolean {
    const failedAt = this.lastRefreshFailureAt
    return failedAt !== null && Date.now() - failedAt.getTime() < PAUSE_AFTER_FAILURE_MS
  }
}

interface Renewed {
  readonly token: string
  readonly refreshToken: string | null
}

function renewedTokens({ status, body }: Answer): Renewed {
  const { accessToken, token, refreshToken } = (status === 200 && body ? body : {}) as Record<string, unknown>
  const renewed = accessToken ?? token
  if (typeof renewed !== 'string' || !renewed) throw new RequestFailure('unreadable', status)
  return {
    token: renewed,
    refreshToken: typeof refreshToken === 'string' && refreshToken ? refreshToken : null,
  }
}
