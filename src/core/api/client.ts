import { platformProvider } from '@/core/device'
import { currentUserIdProvider, type SessionScope, sessionScopeProvider } from '@/core/session/scope'
import {
  changeSession,
  deleteCustomServerUrl,
  endRefusedSession,
  readAuthToken,
  readCustomServerUrl,
  readStoredUser,
} from '@/core/session/store'
import { parseUser } from '@/core/session/user'
import { provider } from '@/core/state'
import type { Platform } from '@/platform'
import { absoluteUrl, acceptedServerUrl, builtInBaseUrl, normalizeBaseUrl, requestUrl } from './address'
import { type ConnectivityService, connectivityServiceProvider } from './connectivity'
import {
  ANSWER_MS,
  type RecordOptions,
  type RequestExtras,
  type RequestOptions,
  type SchoolApi,
} from './contract'
import { mapApiError, RequestFailure } from './failure'
import { RecordKeys } from './record-keys'
import { SessionTokens, type TokenRefreshResult } from './session-tokens'
import { type Answer, createTransport, type OutgoingRequest } from './transport'

interface Surroundings {
  readonly platform: Pick<Platform, 'secrets' | 'preferences' | 'tabs' | 'host'>
  readonly connectivity: Pick<
    ConnectivityService,
    'hasConnection' | 'clearInternetConfirmed' | 'markInternetConfirmed'
  >
  /** The session to which a new request belongs. */
  readonly session: () => SessionScope
}

const PATIENCE_MS = 90_000
/** `fetch` does not tell how far an upload has come, so a body gets the time that it needs on a very slow line. */
const SLOWEST_BYTES_PER_MS = 8

/** The one way to the school's server. */
export class ApiClient implements SchoolApi {
  /** Ends with "/"; photos with a relative address lie under it. */
  baseUrl = builtInBaseUrl
  /** Done when a stored address of the server was applied or refused. */
  readonly initFuture: Promise<void>
  /** Called when the school refuses to renew the session. The session notifier then signs out. */
  onSessionRefused: () => Promise<unknown> = async () => {}

  /** Forgotten when the signed-in person changes. */
  readonly newRecords = new RecordKeys()

  readonly #tokens: SessionTokens
  readonly #send: ReturnType<typeof createTransport>

  constructor(private readonly around: Surroundings) {
    const { secrets } = around.platform
    this.#send = createTransport(around.platform.host)
    this.#tokens = new SessionTokens(around.platform, (token, role) => this.#exchange(token, role))
    this.initFuture = readCustomServerUrl(secrets)
      .then(stored => this.applyCustomServerUrl(stored))
      .catch(() => {})
  }

  apiGet(path: string, options?: RequestOptions): Promise<unknown> {
    return this.#request('GET', path, null, options)
  }

  /** `apiGet` as a value that can be handed on. */
  readonly boundApiGet: SchoolApi['apiGet'] = (path, options) => this.apiGet(path, options)

  apiPost(
    path: string,
    data?: unknown,
    { requiresAuth = true, ...options }: RequestOptions & { requiresAuth?: boolean } = {},
  ): Promise<unknown> {
    const extras = requiresAuth ? options.extras : { ...options.extras, skipAuth: true }
    return this.#request('POST', path, data, { ...options, extras })
  }

  apiCreate(path: string, data: unknown, options: RecordOptions = {}): Promise<unknown> {
    return this.newRecords.send(path, data, options, key =>
      this.apiPost(path, data, { headers: { 'Idempotency-Key': key } }),
    )
  }

  apiPut(path: string, data?: unknown, options?: RequestOptions): Promise<unknown> {
    return this.#change('PUT', path, data, options)
  }

  apiPatch(path: string, data?: unknown, options?: RequestOptions): Promise<unknown> {
    return this.#change('PATCH', path, data, options)
  }

  apiDelete(path: string, options?: RequestOptions): Promise<unknown> {
    return this.#change('DELETE', path, null, options)
  }

  #change(method: string, path: string, data: unknown, options?: RequestOptions): Promise<unknown> {
    this.newRecords.noteChange(path)
    return this.#request(method, path, data, options)
  }

  refreshTokenOnce(failedToken: string | null): Promise<TokenRefreshResult> {
    return this.#tokens.refreshTokenOnce(failedToken)
  }

  /** An address on another host than the built-in one is forgotten. */
  async applyCustomServerUrl(stored: string | null): Promise<void> {
    if (!stored?.trim()) return
    const accepted = acceptedServerUrl(stored, builtInBaseUrl)
    if (accepted) this.setBaseUrl(accepted)
    else await deleteCustomServerUrl(this.around.platform.secrets)
  }

  setBaseUrl(address: string): void {
    this.baseUrl = normalizeBaseUrl(address)
  }

  async #request(
    method: string,
    path: string,
    data: unknown,
    options: RequestOptions = {},
  ): Promise<unknown> {
    const body = bodyOf(data)
    const session = this.around.session()
    await this.initFuture
    const request: OutgoingRequest = {
      method,
      url: requestUrl(this.baseUrl, path, options.queryParameters),
      headers: { ...headersFor(method, body), ...options.headers },
      body,
      responseType: options.responseType,
      patienceMs:
        (options.receiveTimeoutMs ?? PATIENCE_MS) +
        (options.sendTimeoutMs ?? 0) +
        sizeOf(body) / SLOWEST_BYTES_PER_MS,
      signal: options.signal,
    }
    const { connectivity } = this.around
    const isForSchool = request.url.origin === absoluteUrl(this.baseUrl).origin
    const hadConnection = await connectivity.hasConnection()
    try {
      // Photos may lie on other hosts, which must not see the token.
      const anonymous = options.extras?.skipAuth || !isForSchool
      const answer = await (anonymous ? this.#send(request) : this.#sendIn(session, request, options.extras))
      const isSilent = answer.body === null && answer.status !== 204
      if (isSilent && method !== 'GET' && !options.mayBeEmpty) throw new RequestFailure('unreadable')
      if (isForSchool) connectivity.markInternetConfirmed()
      return answer.body
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (error.isNetworkTrouble) connectivity.clearInternetConfirmed()
      // On a slow line an answer proves more than a probe, which gives up after seconds.
      else if (isForSchool && error.status !== null) connectivity.markInternetConfirmed()
      throw mapApiError(error, hadConnection || error.isAnswered)
    }
  }

  /** Sends with the session's token, and once more with a new one if the school refuses the first. */
  async #sendIn(
    session: SessionScope,
    request: OutgoingRequest,
    extras: RequestExtras = {},
  ): Promise<Answer> {
    const token = await this.#tokens.forRequest(extras).catch(() => null)
    if (!(await this.#lasts(session, token))) throw new RequestFailure('cancelled')
    try {
      return await this.#send(withToken(request, token))
    } catch (failure) {
      const refused = failure instanceof RequestFailure && failure.status === 401
      const belongsToNobody = !token && session.userId === null
      if (!refused || extras.skipAuthError || belongsToNobody) throw failure
      const renewed = await this.#renew(session, token).catch(() => null)
      if (!renewed) throw failure
      return this.#send(withToken(request, renewed))
    }
  }

  async #renew(session: SessionScope, refusedToken: string | null): Promise<string | null> {
    const result = await this.refreshTokenOnce(refusedToken)
    if (session.signal.aborted) return null
    if (result === 'invalidSession') await this.#endSession(session, refusedToken)
    if (result !== 'refreshed') return null
    const token = await readAuthToken(this.around.platform.secrets)
    return (await this.#lasts(session, token)) ? token : null
  }

  /**
   * Whether a request of this session may go out with this token. When somebody else has signed in on another tab, the
   * token is theirs. A tab that was frozen does not know it yet, so the stored session is read, too.
   */
  async #lasts({ userId, signal }: SessionScope, token: string | null): Promise<boolean> {
    const isStored = async () => {
      const stored = await readStoredUser(this.around.platform.secrets)
      return stored !== null && parseUser(stored).id === userId
    }
    const mayBeAnothers = userId !== null && token !== null
    return (!mayBeAnothers || (await isStored().catch(() => true))) && !signal.aborted
  }

  async #endSession(session: SessionScope, refusedToken: string | null): Promise<void> {
    const { platform } = this.around
    const ended = await changeSession(platform.tabs, async () => {
      const stored = await readAuthToken(platform.secrets)
      if (session.signal.aborted || (stored && stored !== refusedToken)) return false
      await endRefusedSession(platform).catch(() => {})
      return true
    })
    if (ended) await this.onSessionRefused()
  }

  #exchange(refreshToken: string, role: string): Promise<Answer> {
    const body = JSON.stringify({ refreshToken })
    return this.#send({
      method: 'POST',
      url: requestUrl(this.baseUrl, 'auth/refresh'),
      headers: { ...headersFor('POST', body), ...(role && { 'x-active-role': role }) },
      body,
      patienceMs: ANSWER_MS,
    })
  }
}

export const apiClientProvider = provider((watch, container) => {
  const client = new ApiClient({
    platform: watch(platformProvider),
    connectivity: watch(connectivityServiceProvider),
    session: () => container.get(sessionScopeProvider),
  })
  container.sub(currentUserIdProvider, () => client.newRecords.forgetAll())
  return client
})

function bodyOf(data: unknown): string | FormData | Blob | undefined {
  if (data === null || data === undefined) return undefined
  return data instanceof FormData || data instanceof Blob ? data : JSON.stringify(data)
}

/**
 * The browser may repeat a request after a broken connection, even if it was carried out. The key lets the school
 * ignore the copy. For a form or a file the browser sets the content type itself.
 */
function headersFor(method: string, body: BodyInit | undefined): Record<string, string> {
  return {
    Accept: 'application/json',
    ...(typeof body === 'string' && { 'Content-Type': 'application/json' }),
    ...(method !== 'GET' && { 'Idempotency-Key': crypto.randomUUID() }),
  }
}

function withToken(request: OutgoingRequest, token: string | null): OutgoingRequest {
  if (!token) return request
  return { ...request, headers: { ...request.headers, Authorization: `Bearer ${token}` } }
}

function sizeOf(body: string | FormData | Blob | undefined): number {
  if (!body) return 0
  if (typeof body === 'string') return body.length
  if (body instanceof Blob) return body.size
  return [...body.values()].reduce(
    (total, value) => total + (typeof value === 'string' ? value.length : value.size),
    0,
  )
}
