/** A certificate as the host of the application saw it on a connection. */
export interface ServerCertificate {
  readonly der: Uint8Array
  readonly issuer: string
  readonly subject: string
}

export type HostChannel = 'com.example.ordana_mobile/screen_time' | 'com.example.ordana_mobile/security'

/** The Android application around the page, where there is one. */
export interface Host {
  readonly isPresent: boolean
  /** Rejects when no host answers. */
  invoke(channel: HostChannel, method: string, args?: Readonly<Record<string, unknown>>): Promise<unknown>
  /** What the host saw of the server's certificate; undefined where the browser alone checks it. */
  certificateOf(host: string, port: number): Promise<ServerCertificate | null> | undefined
}

/**
 * What an Android host puts on the page as `ordanaHost`. Arguments and answers are JSON texts, because that is
 * what a WebView's bridge can carry; an answer may come at once or as a promise.
 */
export interface HostBridge {
  invoke(channel: HostChannel, method: string, args: string): unknown
  /** The certificate with its DER bytes in Base64, or null. */
  certificateOf?(host: string, port: number): unknown
}

export function browserHost(bridge = (globalThis as { ordanaHost?: HostBridge }).ordanaHost): Host {
  return {
    isPresent: bridge !== undefined,
    async invoke(channel, method, args = {}) {
      if (!bridge) throw new Error('No host is around this page.')
      return decoded(await bridge.invoke(channel, method, JSON.stringify(args)))
    },
    certificateOf: (host, port) =>
      // A WebView's methods must be called on their own object.
      bridge?.certificateOf && readCertificate(Promise.resolve(bridge.certificateOf(host, port))),
  }
}

const decoded = (answer: unknown) =>
  typeof answer === 'string' && answer !== '' ? JSON.parse(answer) : answer

async function readCertificate(answer: Promise<unknown>): Promise<ServerCertificate | null> {
  const certificate = decoded(await answer) as { der: string; issuer: string; subject: string } | null
  if (!certificate) return null
  const der = Uint8Array.from(atob(certificate.der), character => character.charCodeAt(0))
  return { der, issuer: certificate.issuer, subject: certificate.subject }
}

export interface HostCall {
  channel: HostChannel
  method: string
  args: Readonly<Record<string, unknown>>
}

/** Absent without `answers`; an answer may be a function of the arguments. `calls` holds what was asked. */
export function scriptedHost(answers?: Record<string, unknown>) {
  const calls: HostCall[] = []
  return {
    calls,
    answers,
    isPresent: answers !== undefined,
    certificate: undefined as ServerCertificate | null | undefined,
    async invoke(channel: HostChannel, method: string, args: Readonly<Record<string, unknown>> = {}) {
      if (!answers) throw new Error('No host is around this page.')
      calls.push({ channel, method, args })
      const answer = answers[method]
      return typeof answer === 'function' ? answer(args) : answer
    },
    certificateOf(_host: string, _port: number) {
      return this.certificate === undefined ? undefined : Promise.resolve(this.certificate)
    },
  }
}
