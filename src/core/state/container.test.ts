import { atom } from 'jotai/vanilla'
import { expect, test } from 'vitest'
import { createContainer, Notifier, notifierProvider, provider } from '.'

const personAtom = atom('ani')
const log: string[] = []

class Greeter extends Notifier<{ text: string }> {
  constructor(
    container: ReturnType<typeof createContainer>,
    readonly person: string,
  ) {
    super(container, { text: `Halo ${person}` })
  }
  protected override start(watching: AbortSignal) {
    log.push(`start ${this.person}`)
    watching.addEventListener('abort', () => log.push(`stop ${this.person}`))
  }
  shout() {
    this.patch({ text: this.state.text.toUpperCase() })
  }
}
const greeterProvider = notifierProvider((watch, container) => new Greeter(container, watch(personAtom)))

test('a notifier works while somebody watches, and is replaced when what it watches changes', () => {
  log.length = 0
  const container = createContainer()
  expect(container.get(greeterProvider).text).toBe('Halo ani')
  expect(log).toEqual([])

  const unwatch = container.sub(greeterProvider, () => {})
  container.get(greeterProvider.notifier).shout()
  expect(container.get(greeterProvider).text).toBe('HALO ANI')

  container.set(personAtom, 'budi')
  expect(container.get(greeterProvider).text).toBe('Halo budi')
  expect(log).toEqual(['start ani', 'stop ani', 'start budi'])
  unwatch()
  expect(log.at(-1)).toBe('stop budi')
})

test('an override reaches only its own container', () => {
  const greeting = provider(() => 'real')
  expect(createContainer(greeting.overrideWith(() => 'double')).get(greeting)).toBe('double')
  expect(createContainer().get(greeting)).toBe('real')
})
