import type { AddressInfo } from 'node:net'
import { test as base, expect, type Page } from '@playwright/test'
import { preview } from 'vite'

export { expect }

/** When the journeys take place: a Tuesday morning at the school, with an activity open. */
export const morning = '2026-03-03T09:00:00+07:00'

interface Received {
  readonly time: string
  readonly method: string
  readonly path: string
  readonly query: Record<string, string>
  readonly body: unknown
}

export interface School {
  readonly address: string
  /** What the app has sent, newest last. */
  received(path?: string): Promise<Received[]>
  fault(fault: {
    path: string
    method?: string
    kind: 'late' | 'refused' | 'lost' | 'abandoned' | 'broken'
    times: number
    status?: number
    delayMs?: number
  }): Promise<void>
  reset(options?: { now?: string; students?: number }): Promise<void>
  post(path: string, body: unknown): Promise<void>
}

/** Each worker has a school of its own, so that journeys side by side do not meet. */
export const test = base.extend<
  { signIn: (account: string, page?: Page) => Promise<void> },
  { school: School }
>({
  school: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads from the pattern what a fixture needs
    async ({}, use) => {
      const server = await preview({ logLevel: 'silent', preview: { port: 0 } })
      // A browser repeats a lost request by itself only on a connection that it has used before.
      Object.assign(server.httpServer, { keepAliveTimeout: 120_000 })
      const { port } = server.httpServer.address() as AddressInfo
      const address = `http://localhost:${port}`
      const send = async (path: string, body: unknown) => {
        const answer = await fetch(`${address}/api/school/${path}`, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json' },
          body: JSON.stringify(body),
        })
        if (!answer.ok) throw new Error(`school/${path}: ${answer.status}`)
      }
      await use({
        address,
        post: send,
        fault: fault => send('faults', fault),
        reset: (options = {}) => send('reset', { now: morning, students: 60, ...options }),
        async received(path) {
          const all = await (await fetch(`${address}/api/school/received`)).json()
          return path ? all.filter((request: { path: string }) => request.path.includes(path)) : all
        },
      })
      await server.close()
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ school }, use) => {
    await school.reset()
    await use(school.address)
  },

  context: async ({ context }, use) => {
    await context.clock.install({ time: new Date(morning) })
    // The database recognises a date by its constructor, which the journey's false clock does not replace by itself.
    await context.addInitScript(() => {
      Date.prototype.constructor = Date
    })
    // Messages close by themselves, perhaps while a busy machine looks away, so each page remembers its own.
    await context.addInitScript(() => {
      const told: (string | null)[] = []
      const look = (changes: MutationRecord[]) => {
        for (const { target, addedNodes } of changes)
          if (target instanceof Element && target.matches('body > [role=status]'))
            told.push(...Array.from(addedNodes, ({ textContent }) => textContent))
      }
      new MutationObserver(look).observe(document, { childList: true, subtree: true })
      Object.assign(window, { told })
    })
    // What has just appeared or moved takes no taps for a moment. People wait for it, but Playwright would scroll about,
    // and so change the tab.
    context.on('page', page => {
      const resting = page.locator('[data-resting], [role=tabpanel] [inert]').first()
      void page.addLocatorHandler(resting, async () => {})
    })
    await use(context)
  },

  signIn: async ({ page }, use) => {
    await use(async (account, on = page) => {
      await on.goto('/')
      await on.getByLabel('Username / NIS / Email').fill(account)
      await on.getByLabel('Password', { exact: true }).fill('demo-selvagra')
      await on.getByRole('button', { name: 'Masuk', exact: true }).click()
      await expect(on.getByRole('navigation')).toBeVisible()
    })
  },
})
