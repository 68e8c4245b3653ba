import type { MiddlewareHandler } from 'hono'
import type { SchoolEnv } from './http'

const remembered = 200

/**
 * Carries out each change once. A browser sends a request again by itself when a connection breaks, and a device does
 * so with a new token: a known key is answered as it was the first time, as soon as that answer is there. It belongs
 * behind the check of tokens, so that who was refused there is heard again.
 */
export function answerRepeats(): MiddlewareHandler<SchoolEnv> {
  const answers = new Map<string, Promise<Response>>()
  return async (c, next) => {
    const key = c.req.header('idempotency-key')
    if (!key) return next()
    // A key alone opens nobody's answer: who has no session yet is known by what was sent.
    const asker = c.get('session')?.id ?? (await c.req.text())
    const request = JSON.stringify([key, asker, c.req.method, c.req.path])
    const first = answers.get(request)
    if (first) return (await first).clone()
    const answer = next().then(() => c.res.clone())
    answers.set(request, answer)
    for (const oldest of [...answers.keys()].slice(0, -remembered)) answers.delete(oldest)
    await answer
  }
}
