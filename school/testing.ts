import { demoPassword } from './data/accounts'
import type { createSchool } from './index'

type Api = ReturnType<typeof createSchool>['app']

/** One call: the status and the decoded answer. */
export async function call(app: Api, method: string, path: string, body?: unknown, token?: string) {
  const response = await app.request(path, {
    method,
    headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
    ...(body !== undefined && { body: JSON.stringify(body) }),
  })
  const text = await response.text()
  // biome-ignore lint/suspicious/noExplicitAny: a test reads answers field by field.
  return { status: response.status, body: (text ? JSON.parse(text) : null) as any }
}

export const signIn = (app: Api, email: string, password = demoPassword) =>
  call(app, 'POST', '/auth/login', { email, password })

/** Somebody of the demo school, ready to ask for things. */
export async function visitor(app: Api, username: string) {
  const { token } = (await signIn(app, username)).body
  return (method: string, path: string, body?: unknown) => call(app, method, path, body, token)
}
