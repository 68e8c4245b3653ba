import { afterEach, expect, test, vi } from 'vitest'
import { browserCardKeys } from './card-keys'

const leaving = new AbortController()
afterEach(() => leaving.abort())

test('a card that is held to the reader during a note leaves it as it was; what a person types stays', async () => {
  const cards = vi.fn()
  browserCardKeys().listen(cards, leaving.signal)
  const note = document.body.appendChild(document.createElement('textarea'))
  let at = 1000
  /** Presses the keys as far apart as given, and writes what the page may keep. */
  const type = (keys: string[], apart: number) => {
    for (const key of keys) {
      at += apart
      const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
      Object.defineProperty(press, 'timeStamp', { value: at })
      if (!note.dispatchEvent(press) || key === 'Shift') continue
      note.setRangeText(key === 'Enter' ? '\n' : key, note.selectionStart, note.selectionEnd, 'end')
    }
    at += 500
  }
  const card = [...'1446253060']

  type([...'Kamar 12, obat', 'Enter', ...'081234567890'], 70)
  const written = 'Kamar 12, obat\n081234567890'
  expect([note.value, cards.mock.calls]).toEqual([written, []])

  note.setSelectionRange(6, 8)
  type([...card, 'Enter', 'Enter'], 6)
  expect([note.value, note.selectionStart, cards.mock.lastCall]).toEqual([written, 8, ['1446253060', true]])

  // A reader without Enter, and one that types letters.
  type(['0', '4', 'Shift', 'A', 'B', '7', 'F'], 30)
  expect(note.value).not.toBe(written)
  await vi.waitFor(() => expect(cards.mock.lastCall).toEqual(['04AB7F', false]))
  expect(note.value).toBe(written)
  type(['Enter'], 0)
  expect(note.value).toBe(`${written.slice(0, 8)}\n${written.slice(8)}`)
})
