export interface RequestExtras {
  /** Sends no token and refreshes none. */
  skipAuth?: boolean
  /** Sends the token as it is, without renewing it in advance. */
  skipProactiveRefresh?: boolean
  /** Leaves a 401 answer alone. */
  skipAuthError?: boolean
}

export interface RequestOptions {
  /** Absent and null values are left out. */
  queryParameters?: Readonly<Record<string, string | number | boolean | null | undefined>>
  headers?: Readonly<Record<string, string>>
  /** "bytes" gives a Blob. */
  responseType?: 'json' | 'bytes'
  sendTimeoutMs?: number
  receiveTimeoutMs?: number
  validateStatus?: (status: number) => boolean
  extras?: RequestExtras
  signal?: AbortSignal
}

/** What features use of the school's server. Paths are relative to the API address; build them with `apiPath`. */
export interface SchoolApi {
  apiGet(path: string, options?: RequestOptions): Promise<unknown>
  apiPost(
    path: string,
    data?: unknown,
    options?: RequestOptions & { requiresAuth?: boolean },
  ): Promise<unknown>
  apiPut(path: string, data?: unknown, options?: RequestOptions): Promise<unknown>
  apiPatch(path: string, data?: unknown, options?: RequestOptions): Promise<unknown>
  apiDelete(path: string, options?: RequestOptions): Promise<unknown>
}

/** A failed call: a sentence for people, and the HTTP status when an answer arrived. */
export class ApiException extends Error {
  constructor(
    message: string,
    readonly statusCode: number | null = null,
    /** The school's own words, where it gave any. */
    readonly said: string | null = null,
  ) {
    super(message)
    this.name = 'ApiException'
  }

  override toString(): string {
    return `ApiException(${this.statusCode}): ${this.message}`
  }
}

/** The school said no. After any other failure it may have done what it was asked for. */
export const isRefusal = (error: unknown): boolean =>
  error instanceof ApiException && error.statusCode !== null && error.statusCode < 500

/** What people are told about something that failed: the sentence, not the kind of error. */
export const apiErrorText = (error: unknown): string =>
  error instanceof ApiException ? error.message : String(error)
