import { expect, test } from 'vitest'
import { createContainer } from '@/core/state'
import type { BrowserHistory } from './history-mirror'
import { browserHistoryProvider, pageStackProvider, routeTableProvider } from './page-stack'

/** Behaves like a browser's history: going back takes a while, and the next push drops the entries ahead. */
function scriptedHistory() {
  const entries = [0]
  let at = 0
  let arrive = (_depth: number) => {}
  const travel = (steps: number) => {
    at = Math.max(0, at - steps)
    arrive(entries[at] as number)
  }
  const history: BrowserHistory = {
    push(depth) {
      entries.splice(++at, Infinity, depth)
    },
    replace(depth) {
      entries[at] = depth
    },
    back: steps => setTimeout(travel, 5, steps),
    onArrive(arrived) {
      arrive = arrived
    },
  }
  return { history, press: () => travel(1), depth: () => at }
}

function openApp(redirect: (path: string) => string | null | Promise<string | null> = () => null) {
  const browser = scriptedHistory()
  const container = createContainer(
    browserHistoryProvider.overrideWith(() => browser.history),
    routeTableProvider.overrideWith(() => ({
      build: ({ path }) => ({ inShell: path !== '/login', content: path }),
      has: () => true,
      allows: () => true,
      redirect: ({ path }) => redirect(path),
      notFound: null,
    })),
  )
  const stack = container.get(pageStackProvider.notifier)
  return { ...browser, stack, paths: () => stack.state.pages.map(page => page.path) }
}
const settle = () => new Promise(resolve => setTimeout(resolve, 20))

test('pages lie on one another, and the back gesture takes away one at a time', async () => {
  const { stack, press, depth, paths } = openApp()
  await stack.go('/')
  const answer = stack.push<string>('/a')
  await settle()
  const unanswered = stack.push('/b?x=1')
  await settle()
  expect(paths()).toEqual(['/', '/a', '/b'])
  expect(depth()).toBe(2)

  press()
  expect(await unanswered).toBeUndefined()
  stack.pop('chosen')
  expect(await answer).toBe('chosen')
  await settle()
  expect(paths()).toEqual(['/'])
  expect(depth()).toBe(0)
})

test('from another tab the back gesture leads home, and from there or the sign-in out of the application', async () => {
  const { stack, press, depth, paths } = openApp()
  await stack.go('/login')
  expect(depth()).toBe(0)
  await stack.go('/profile')
  void stack.push('/a')
  await settle()
  expect(depth()).toBe(2)
  press()
  expect(paths()).toEqual(['/profile'])
  press()
  await settle()
  expect(paths()).toEqual(['/'])
  expect(depth()).toBe(0)
})

test('a double tap opens a page once', async () => {
  const { stack, paths } = openApp()
  await stack.go('/')
  const answer = stack.push('/a?id=1')
  await settle()
  expect(await stack.push('/a?id=1')).toBeUndefined()
  void stack.push('/a?id=2')
  await settle()
  expect(paths()).toEqual(['/', '/a', '/a'])
  stack.pop()
  stack.pop('done')
  expect(await answer).toBe('done')
})

test('a handler keeps its page open, and the history gets back the entry that the gesture took', async () => {
  const { stack, press, depth, paths } = openApp()
  await stack.go('/')
  void stack.push('/form')
  await settle()
  let dialogOpen = true
  const forget = stack.onBack(() => {
    const closed = dialogOpen
    dialogOpen = false
    return closed
  })
  press()
  expect(paths()).toEqual(['/', '/form'])
  expect(depth()).toBe(1)
  press()
  expect(paths()).toEqual(['/'])
  forget()
})

test('replacing the stack and pushing at once ends with a history of the right depth', async () => {
  const { stack, depth, paths } = openApp()
  await stack.go('/')
  for (const path of ['/a', '/b', '/c']) void stack.push(path)
  await settle()
  await stack.go('/')
  void stack.push('/d')
  await settle()
  await settle()
  expect(paths()).toEqual(['/', '/d'])
  expect(depth()).toBe(1)
})

test('the newest navigation wins over one whose guard is still deciding', async () => {
  let letIn = (_redirect: string | null) => {}
  const { stack, paths } = openApp(path =>
    path === '/slow' ? new Promise(resolve => (letIn = resolve)) : path === '/closed' ? '/' : null,
  )
  await stack.go('/')
  const slow = stack.push('/slow')
  await stack.go('/other')
  letIn(null)
  expect(await slow).toBeUndefined()
  expect(paths()).toEqual(['/other'])
  await stack.push('/closed')
  expect(paths()).toEqual(['/'])
})
