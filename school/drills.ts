import { Hono, type HonoRequest, type MiddlewareHandler } from 'hono'
import { Refusal, textOf } from './fields'
import { fieldsOf, type SchoolEnv } from './http'
import { recordOtherDesks } from './past'
import type { School, SchoolOptions } from './school'

interface Received {
  time: string
  method: string
  path: string
  query: Record<string, string>
  body: unknown
}

/**
 * "abandoned": a proxy gives up after a while, and the school carries the request out only when the next one of its kind
 * arrives.
 * "broken": the school itself fails and changes nothing.
 */
const kinds = ['late', 'refused', 'lost', 'abandoned', 'broken'] as const

interface Fault {
  path: string
  /** Empty for every method. */
  method: string
  kind: (typeof kinds)[number]
  times: number
  status: number
  delayMs: number
}

/** The request was carried out, and its answer never arrives: the caller sees a broken connection. */
export class AnswerLost extends Error {}

const remembered = 3000
const longestBody = 200_000

const passed = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
const pathOf = (text: string) => text.replace(/^\/?(api\/)?/, '')

/** For tests: shows which requests have arrived, and causes faults on demand. */
export class Drills {
  #received: Received[] = []
  #faults: Fault[] = []
  #abandoned: { request: string; finish: () => Promise<void> }[] = []

  constructor(
    private readonly school: () => School,
    private readonly rebuild: (changes: SchoolOptions) => void,
  ) {}

  readonly middleware: MiddlewareHandler = async (c, next) => {
    const path = pathOf(c.req.path)
    if (path.startsWith('school/')) return next()
    this.#remember({
      time: this.school().now().toISOString(),
      method: c.req.method,
      path,
      query: c.req.query(),
      body: readable(await c.req.raw.clone().text()),
    })
    const request = `${c.req.method} ${path}`
    const unfinished = this.#abandoned.filter(each => each.request === request)
    this.#abandoned = this.#abandoned.filter(each => !unfinished.includes(each))
    for (const { finish } of unfinished) await finish()
    const fault = this.#nextFault(c.req, ({ kind }) => kind !== 'broken')
    if (!fault) return next()
    if (fault.kind === 'refused')
      return c.json({ message: 'Layanan sedang tidak tersedia.' }, fault.status as 503)
    if (fault.kind === 'abandoned') {
      this.#abandoned.push({ request, finish: next })
      await passed(fault.delayMs)
      return c.html('<html><title>504 Gateway Time-out</title></html>', 504)
    }
    await next()
    if (fault.kind === 'lost') throw new AnswerLost(`The answer to ${path} was lost.`)
    await passed(fault.delayMs)
  }

  /** Runs behind `answerRepeats`, where a real breakdown would happen. */
  readonly breakdowns: MiddlewareHandler = async (c, next) => {
    if (this.#nextFault(c.req, ({ kind }) => kind === 'broken'))
      throw new Refusal(500, 'Terjadi kesalahan pada server.')
    await next()
  }

  #nextFault(request: HonoRequest, isMeant: (fault: Fault) => boolean): Fault | undefined {
    const path = pathOf(request.path)
    const fault = this.#faults
      .filter(isMeant)
      .find(
        ({ path: at, method }) =>
          (at === '' || path === at || path.startsWith(`${at}/`)) &&
          (method === '' || method === request.method),
      )
    if (fault) fault.times -= 1
    this.#faults = this.#faults.filter(({ times }) => times > 0)
    return fault
  }

  readonly routes = () =>
    new Hono<SchoolEnv>()
      .get('/school/received', c => c.json(this.#received))
      .post('/school/faults', async c => {
        const { path, method, kind, times = 1, status = 503, delayMs } = await fieldsOf(c)
        const known = kinds.find(each => each === kind)
        if (!known) return c.json({ message: `kind: ${kinds.join(', ')}` }, 422)
        this.#faults.push({
          path: pathOf(textOf(path)),
          method: textOf(method),
          kind: known,
          times: Number(times),
          status: Number(status),
          delayMs: Number(delayMs ?? (known === 'late' ? 3000 : 0)),
        })
        return c.json({ success: true })
      })
      /** From now on downloads lack these modules and say so; an empty list ends it. */
      .post('/school/withhold', async c => {
        const { modules } = await fieldsOf(c)
        this.school().withheld = Array.isArray(modules) ? modules.map(String) : []
        return c.json({ success: true })
      })
      /** Other desks have been busy: the next download brings this many rows of attendance. */
      .post('/school/desks', async c => {
        recordOtherDesks(this.school(), Number((await fieldsOf(c)).rows))
        return c.json({ success: true })
      })
      /** How long access tokens live from now on: the next sign-in or refresh gives a short one. */
      .post('/school/tokens', async c => {
        this.school().sessions.accessSeconds = Number((await fieldsOf(c)).seconds)
        return c.json({ success: true })
      })
      /** Starts the school anew, also at another time or with another number of students. */
      .post('/school/reset', async c => {
        const { now, students, seed } = await fieldsOf(c).catch(() => ({}) as Record<string, unknown>)
        this.rebuild({
          ...(typeof now === 'string' && { now }),
          ...(typeof students === 'number' && { students }),
          ...(typeof seed === 'number' && { seed }),
        })
        this.#received = []
        this.#faults = []
        this.#abandoned = []
        return c.json({ success: true, now: this.school().now().toISOString() })
      })

  #remember(entry: Received) {
    this.#received.push(entry)
    if (this.#received.length > remembered) this.#received.shift()
  }
}

function readable(body: string): unknown {
  if (body === '') return null
  if (body.length > longestBody) return `(${body.length} characters)`
  try {
    return JSON.parse(body)
  } catch {
    return body
  }
}
