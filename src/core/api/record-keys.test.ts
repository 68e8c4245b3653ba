import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiException, mayHaveHappened, type RecordOptions } from './contract'
import { RecordKeys } from './record-keys'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

const lost = new ApiException('Waktu habis.')
const status = (code: number) => new ApiException('Gagal.', code)

function openKeys() {
  const keys = new RecordKeys()
  const heard: unknown[] = []
  /** Returns the key that was sent. */
  const send = async (
    answer: unknown = {},
    options: RecordOptions = {},
    data: unknown = { child: 'Ani' },
  ) => {
    let used = ''
    const ask = async (key: string) => {
      used = key
      const answered = await answer
      if (answered instanceof Error) throw answered
      return answered
    }
    await keys.send('visits', data, options, ask).catch(error => heard.push(error))
    return used
  }
  return { keys, send, heard }
}

test.each<[what: string, answer: unknown, isKept: boolean]>([
  ['no answer', lost, true],
  ['a 524', status(524), true],
  ['a 408', status(408), true],
  ['a 500', status(500), false],
  ['a yes', {}, false],
])('after %s the key is kept: %s', async (_what, answer, isKept) => {
  const { send } = openKeys()
  expect((await send(answer)) === (await send())).toBe(isKept)
})

test('a refusal of the person does not tell what became of the first request', async () => {
  const { send, heard } = openKeys()
  const first = await send(lost)
  for (const code of [401, 403, 429]) expect(await send(status(code))).toBe(first)
  expect(heard.map(mayHaveHappened)).toEqual([true, true, true, true])
  expect(await send(status(422))).toBe(first)
  expect(await send()).not.toBe(first)
})

test('the sender may decide which answers are definite', async () => {
  const { send } = openKeys()
  const options = { isDefinite: (answer: unknown) => answer !== null }
  const first = await send(null, options)
  expect(await send({}, options)).toBe(first)
  expect(await send({}, options)).not.toBe(first)
})

test('data that does not identify the record may change between two attempts', async () => {
  const { send } = openKeys()
  const options = { same: 'Ani' }
  expect(await send(lost, options, { child: 'Ani', notes: 'Obat' })).toBe(await send(lost, options))
})

test('the same data on another occasion, or after the first record was given up, is another record', async () => {
  const { send } = openKeys()
  const first = await send(lost, { occasion: 1 })
  expect(await send(lost, { occasion: 2 })).not.toBe(first)
  expect(await send(lost, { occasion: 1 })).toBe(first)

  for (const isGivenUpAtOnce of [true, false]) {
    const giving = new AbortController()
    let answer = (_: unknown) => {}
    const sending = send(new Promise(resolve => (answer = resolve)), { givenUp: giving.signal })
    if (isGivenUpAtOnce) giving.abort()
    const next = isGivenUpAtOnce ? await send(lost) : null
    answer(lost)
    const given = await sending
    giving.abort()
    const last = await send()
    expect(last).not.toBe(given)
    // The record that was sent after it is not given up with it.
    if (next) expect(last).toBe(next)
  }
})

test('after a change in its list the same data is another record, unless its sender says when it is given up', async () => {
  const { keys, send } = openKeys()
  const first = await send(lost)
  keys.noteChange('visits/7')
  const options = { givenUp: new AbortController().signal }
  const second = await send(lost, options)
  expect(second).not.toBe(first)
  keys.noteChange('visits/cards/7')
  expect(await send(lost, options)).toBe(second)
})

test('no key is kept for longer than ten minutes, nor for the next person', async () => {
  const { keys, send } = openKeys()
  const first = await send(lost)
  vi.advanceTimersByTime(9 * 60_000)
  expect(await send(lost)).toBe(first)
  vi.advanceTimersByTime(9 * 60_000)
  expect(await send(lost)).toBe(first)
  vi.advanceTimersByTime(11 * 60_000)
  const second = await send(lost)
  expect(second).not.toBe(first)
  keys.forgetAll()
  const late = send(new Promise(resolve => setTimeout(resolve, 1000, lost)))
  keys.forgetAll()
  vi.advanceTimersByTime(1000)
  const keysOfAll = [second, await late, await send()]
  expect(new Set(keysOfAll).size).toBe(3)
})
