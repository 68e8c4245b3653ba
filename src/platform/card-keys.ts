import { CardInNotes } from './card-in-notes'
import { Listeners } from './listeners'

/** A USB card reader is a keyboard: it types the card's number, most of them with Enter behind it. */
export interface CardKeys {
  /**
   * Catches what a reader types anywhere on the page, also into a note or a password. What a person types there, what
   * is typed into another field of one line, and an Enter without digits before it, stay with the page. `closed` tells
   * whether the reader ended with Enter.
   */
  listen(typed: (text: string, closed: boolean) => void, signal: AbortSignal): void
}

/** How long a reader without an Enter key is silent behind a number. */
const pause = 300
/** Readers that end with CR and LF press Enter twice, quicker than any finger. */
const secondEnter = 50

export interface Typing {
  readonly text: string
  readonly closedAt: number
}

export interface KeyPress {
  readonly key: string
  readonly at: number
  readonly inTextField: boolean
  readonly isShortcut: boolean
}

export const nothingTyped: Typing = { text: '', closedAt: Number.NEGATIVE_INFINITY }

/** `isTaken` keeps the key from the page; `card` is the number that an Enter has closed. */
export function readKey(
  typing: Typing,
  press: KeyPress,
): { typing: Typing; isTaken: boolean; card: string | null } {
  if (press.inTextField || press.isShortcut) return { typing, isTaken: false, card: null }
  if (/^[0-9a-f]$/i.test(press.key)) {
    return { typing: { ...typing, text: typing.text + press.key }, isTaken: true, card: null }
  }
  if (press.key !== 'Enter') return { typing, isTaken: false, card: null }
  if (typing.text) return { typing: { text: '', closedAt: press.at }, isTaken: true, card: typing.text }
  return { typing, isTaken: press.at - typing.closedAt < secondEnter, card: null }
}

/**
 * Nobody sees which digits of a password are a card's, so there it is caught also where no desk listens. Not in a page
 * of its own: whoever signs in may have a password manager that types as quickly.
 */
const isPassword = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement &&
  target.autocomplete.endsWith('-password') &&
  target.closest('[role="dialog"]') !== null

export function browserCardKeys(): CardKeys {
  const desks = new Listeners<[text: string, closed: boolean]>()
  let typing = nothingTyped
  let lastKeyAt = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const endWithPause = () => {
    const { text } = typing
    // A page that was busy hears the reader's Enter only now: it must not press a button.
    typing = { text: '', closedAt: lastKeyAt }
    desks.tell(text, false)
  }
  const keepFromPage = (event: KeyboardEvent) => {
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  const notes = new CardInNotes()
  let notesTimer: ReturnType<typeof setTimeout> | undefined
  const endNote = (closed: boolean, at: number) => {
    const card = notes.take()
    if (!card) return false
    typing = { ...typing, closedAt: at }
    desks.tell(card, closed)
    return true
  }
  const pressInNotes = (event: KeyboardEvent, field: HTMLTextAreaElement | HTMLInputElement) => {
    const { key, timeStamp: at } = event
    clearTimeout(notesTimer)
    if (key === 'Enter') {
      if (at - typing.closedAt < secondEnter || endNote(true, at)) keepFromPage(event)
    } else if (notes.hear(field, event)) notesTimer = setTimeout(() => endNote(false, at), pause)
  }

  const press = (event: KeyboardEvent) => {
    const { target } = event
    const isShortcut = event.ctrlKey || event.altKey || event.metaKey
    const isNote = target instanceof HTMLTextAreaElement && desks.count > 0
    if (!isShortcut && (isNote || isPassword(target))) {
      pressInNotes(event, target)
      return
    }
    if (desks.count === 0) return
    const read = readKey(typing, {
      key: event.key,
      at: event.timeStamp,
      inTextField: target instanceof Element && target.matches(':read-write'),
      isShortcut,
    })
    typing = read.typing
    if (!read.isTaken) return
    lastKeyAt = event.timeStamp
    // Enter would press the button that has the focus, and digits would choose in a list.
    keepFromPage(event)
    clearTimeout(timer)
    if (typing.text) timer = setTimeout(endWithPause, pause)
    if (read.card) desks.tell(read.card, true)
  }
  // A service worker has no keys.
  globalThis.document?.addEventListener('keydown', press, { capture: true })

  return {
    listen(typed, signal) {
      desks.add(typed, signal)
      const forget = () => {
        clearTimeout(timer)
        typing = nothingTyped
      }
      signal.addEventListener('abort', forget, { once: true })
    },
  }
}

/** `type` is a card at the reader; it tells whether somebody listened. */
export function scriptedCardKeys() {
  const listeners = new Listeners<[text: string, closed: boolean]>()
  return {
    get isArmed() {
      return listeners.count > 0
    },
    type(text: string, closed = true) {
      listeners.tell(text, closed)
      return listeners.count > 0
    },
    listen: (typed: (text: string, closed: boolean) => void, signal: AbortSignal) =>
      listeners.add(typed, signal),
  }
}
