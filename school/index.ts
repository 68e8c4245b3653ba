import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { formatWib } from '@/core/time'
import { describeAccounts } from './data/accounts'
import { AnswerLost, Drills } from './drills'
import { Refusal } from './fields'
import type { SchoolEnv } from './http'
import { answerAsOlder } from './older'
import { answerRepeats } from './repeats'
import { features } from './routes'
import { buildSchool, type SchoolOptions } from './school'

/** The paths that need no token. */
const open =
  /^\/(auth\/(login|refresh|request-activation|verify-otp|create-password)|ota\/version|uploads\/.+)$/

/** The school's REST server. Its paths are relative to the API address. */
export function createSchool(options: SchoolOptions = {}) {
  let chosen = options
  let school = buildSchool(chosen)

  const drills = new Drills(
    () => school,
    changes => {
      const wanted = { ...chosen, ...changes }
      school = buildSchool(wanted)
      chosen = wanted
      api = createApi()
    },
  )
  let api = createApi()

  function createApi() {
    const { sessions } = school
    const routes = new Hono<SchoolEnv>()
    routes.onError(answerFailure)
    routes.notFound(c => c.json({ statusCode: 404, message: `Cannot ${c.req.method} ${c.req.path}` }, 404))
    routes.use(async (c, next) => {
      if (!open.test(c.req.path)) {
        const session = await sessions.open(c.req.header('authorization')?.replace(/^Bearer /, '') ?? '')
        if (!session) throw new Refusal(401, 'Sesi Anda telah berakhir. Silakan masuk kembali.')
        c.set('session', session)
      }
      await next()
      await answerAsOlder(c, school.accounts)
    })
    routes.use(answerRepeats())
    routes.use(drills.breakdowns)
    for (const feature of features) routes.route('/', feature(school))
    return routes
  }

  const app = new Hono()
  app.onError(answerFailure)
  app.use(compress())
  app.use(drills.middleware)
  app.route('/', drills.routes())
  // Devices call this address to learn whether their network reaches the school.
  app.get('/', c => c.body(null, 204))
  app.all('*', c => api.fetch(c.req.raw))

  return {
    app,
    describe: () =>
      `Demo school: ${school.students.length} students, ` +
      `${formatWib(school.now(), 'EEEE, d MMMM yyyy HH:mm')} WIB\n\n${describeAccounts()}`,
  }
}

const answerFailure = (error: Error) => {
  if (error instanceof AnswerLost) throw error
  if (error instanceof Refusal)
    return Response.json({ statusCode: error.status, message: error.answer }, { status: error.status })
  console.error(error)
  return Response.json({ statusCode: 500, message: 'Terjadi kesalahan pada server.' }, { status: 500 })
}
