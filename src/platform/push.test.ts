import { expect, test, vi } from 'vitest'
import { browserPush } from './push'

test('a message that arrives before anybody listens waits for the first listener, and is told once', () => {
  const serviceWorker = new EventTarget()
  vi.stubGlobal('navigator', { serviceWorker })
  const receive = (title: string) =>
    serviceWorker.dispatchEvent(
      new MessageEvent('message', { data: { type: 'push-shown', message: { title } } }),
    )
  const push = browserPush()
  receive('Pertama')
  serviceWorker.dispatchEvent(new MessageEvent('message', { data: { type: 'notification-tapped' } }))
  const heard: unknown[] = []
  const [first, second] = [new AbortController(), new AbortController()]
  push.onMessage(({ title }) => heard.push(title), first.signal)
  receive('Kedua')
  first.abort()
  receive('Ketiga')
  push.onMessage(({ title }) => heard.push(title), second.signal)
  expect(heard).toEqual(['Pertama', 'Kedua', 'Ketiga'])
})
