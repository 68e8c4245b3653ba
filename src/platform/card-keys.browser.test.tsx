import { afterEach, expect, test, vi } from 'vitest'
import { browserCardKeys } from './card-keys'

const cardKeys = browserCardKeys()
const cards = vi.fn()
const card = [...'1446253060']
let leaving = new AbortController()
let at = 1000

function openDesk() {
  leaving = new AbortController()
  cardKeys.listen(cards, leaving.signal)
}
afterEach(() => {
  leaving.abort()
  cards.mockClear()
  document.body.replaceChildren()
})

/** Types with `apart` milliseconds between the keys. Gives how often Enter reached the page. */
function type(field: HTMLTextAreaElement | HTMLInputElement, keys: string[], apart: number) {
  let enters = 0
  for (const key of keys) {
    at += apart
    const press = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
    Object.defineProperty(press, 'timeStamp', { value: at })
    if (!field.dispatchEvent(press) || key === 'Shift') continue
    if (key === 'Enter') enters++
    const written = key !== 'Enter' ? key : field instanceof HTMLTextAreaElement ? '\n' : ''
    field.setRangeText(written, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end')
  }
  at += 500
  return enters
}

test('a card that is held to the reader during a note leaves it as it was; what a person types stays', async () => {
  openDesk()
  const note = document.body.appendChild(document.createElement('textarea'))
  type(note, [...'Kamar 12, obat', 'Enter', ...'081234567890'], 70)
  const written = 'Kamar 12, obat\n081234567890'
  expect([note.value, cards.mock.calls]).toEqual([written, []])

  note.setSelectionRange(6, 8)
  type(note, [...card, 'Enter', 'Enter'], 6)
  expect([note.value, note.selectionStart, cards.mock.lastCall]).toEqual([written, 8, ['1446253060', true]])

  // A reader without Enter, and one that types letters.
  type(note, ['0', '4', 'Shift', 'A', 'B', '7', 'F'], 30)
  expect(note.value).not.toBe(written)
  await vi.waitFor(() => expect(cards.mock.lastCall).toEqual(['04AB7F', false]))
  expect(note.value).toBe(written)
  type(note, ['Enter'], 0)
  expect(note.value).toBe(`${written.slice(0, 8)}\n${written.slice(8)}`)
})

test.each([
  ['a desk, which hears it', openDesk, 1],
  ['no desk', () => {}, 0],
])('a card leaves a password as it was and does not send it, over %s', (_, open, heard) => {
  open()
  const dialog = document.body.appendChild(document.createElement('div'))
  dialog.role = 'dialog'
  const password = dialog.appendChild(document.createElement('input'))
  Object.assign(password, { type: 'password', autocomplete: 'current-password' })
  type(password, [...'2010'], 70)
  expect(type(password, [...card, 'Enter'], 6)).toBe(0)
  expect([password.value, cards.mock.calls.length]).toEqual(['2010', heard])
  // The same holds while the password is shown.
  password.type = 'text'
  expect(type(password, [...card, 'Enter'], 6)).toBe(0)
  // Four fingers are as quick as a reader.
  expect(type(password, [...'1234', 'Enter'], 30)).toBe(1)
  expect(password.value).toBe('20101234')
  // Outside a dialog, as on the sign-in page, a password manager may type as quickly.
  document.body.append(password)
  expect(type(password, [...card, 'Enter'], 6)).toBe(1)
})

test('a card presses no button, with or without a desk, and every reader is heard, also on an Arabic device', () => {
  const button = document.body.appendChild(document.createElement('button'))
  /** Gives whether the last key reached the button. */
  const hold = (number: string, written = number, end = 'Enter') => {
    at += 500
    const digits = [...number].map((digit, index) => ({ key: written[index], code: `Digit${digit}` }))
    const presses = [...digits, { key: end }].map(key => {
      at += 6
      const press = new KeyboardEvent('keydown', { ...key, bubbles: true, cancelable: true })
      Object.defineProperty(press, 'timeStamp', { value: at })
      return button.dispatchEvent(press)
    })
    return presses.at(-1)
  }
  expect([hold('1446253060'), hold('')]).toEqual([false, true])
  openDesk()
  expect([hold('1446253060', '١٤٤٦٢٥٣٠٦٠'), hold('01854919', undefined, 'Tab')]).toEqual([false, false])
  expect([hold(''), hold('', '', 'Tab')]).toEqual([true, true])
  expect(cards.mock.calls).toEqual([
    ['1446253060', true],
    ['01854919', true],
  ])
})
