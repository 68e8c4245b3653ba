import { expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedNfc } from '@/platform/nfc'
import { scriptedPlatform } from '@/platform/scripted'
import { CardReaders } from './card-readers'

function openReaders(nfc = scriptedNfc()) {
  const device = scriptedPlatform({ nfc })
  const container = createContainer(platformProvider.overrideWith(() => device))
  const desk = { card: vi.fn(), unreadable: vi.fn(), nfcFailed: vi.fn() }
  const readers = new CardReaders(container, desk)
  const leave = container.sub(readers.stateAtom, () => {})
  return { device, desk, readers, leave }
}

test('the chosen reader alone waits for cards, and rests while nobody sees the desk', async () => {
  const { device, readers, leave } = openReaders()
  const { cardKeys, lifecycle, nfc } = device
  readers.read('usb')
  expect([readers.state, cardKeys.isArmed, nfc.isReading]).toEqual(['usb', true, false])
  readers.setCovered(true)
  expect([readers.state, cardKeys.isArmed]).toEqual([null, false])
  readers.read('nfc')
  readers.setCovered(false)
  await vi.waitFor(() => expect(readers.state).toBe('nfc'))
  lifecycle.pause()
  expect(nfc.isReading).toBe(false)
  lifecycle.resume()
  await vi.waitFor(() => expect(nfc.isReading).toBe(true))
  expect(cardKeys.isArmed).toBe(false)
  leave()
  expect([readers.state, nfc.isReading]).toEqual([null, false])
})

test('a desk hears cards until it lets go', async () => {
  const { device, desk, readers } = openReaders()
  readers.read('usb')
  for (const [text, closed] of [
    ['471', false],
    ['4711', false],
    ['7', true],
  ] as const) {
    device.cardKeys.type(text, closed)
  }
  readers.read('nfc')
  await vi.waitFor(() => expect(readers.state).toBe('nfc'))
  device.nfc.tap('04123456')
  device.nfc.tap(null)
  readers.read(null)
  expect(device.nfc.tap('04123456')).toBe(false)
  expect(desk.card.mock.calls).toEqual([
    ['4711', 'usb'],
    ['7', 'usb'],
    ['04123456', 'nfc'],
  ])
  expect(desk.unreadable).toHaveBeenCalledOnce()
})

test('a USB reader is not restarted in the middle of a card', () => {
  const { device, readers } = openReaders()
  const listen = vi.spyOn(device.cardKeys, 'listen')
  readers.read('usb')
  readers.read('usb')
  readers.restart()
  expect(listen).toHaveBeenCalledOnce()
  expect(listen.mock.calls[0]?.[1].aborted).toBe(false)
})

test.each([
  ['has none', { before: false, after: false }, [[]]],
  ['does not start', { before: true, after: false }, [['no adapter']]],
  ['waits for the first tap', { before: true, after: true }, []],
])('a phone whose NFC %s', async (_what, available, told) => {
  const nfc = { ...scriptedNfc(), isAvailable: vi.fn(async () => available.after) }
  nfc.isAvailable.mockResolvedValueOnce(available.before)
  nfc.start = vi.fn().mockRejectedValue('no adapter')
  const { desk, readers } = openReaders(nfc)
  readers.read('nfc')
  await vi.waitFor(() => expect(nfc.isAvailable).toHaveBeenCalledTimes(available.before ? 2 : 1))
  await new Promise(resolve => setTimeout(resolve))
  expect(desk.nfcFailed.mock.calls).toEqual(told)
  expect(readers.state).toBeNull()
})
