import { CardInNotes } from './card-in-notes'
import { Listeners } from './listeners'

/** A USB card reader acts as a keyboard: it types the card's number, usually followed by Enter. */
export interface CardKeys {
  /**
   * Catches what a reader types anywhere on the page, also into a note or a password. Three things stay with the page:
   * what a person types there, whatever is typed into other single-line fields, and an Enter without digits before it.
   * `closed` tells whether the reader ended with Enter or Tab.
   */
  listen(typed: (text: string, closed: boolean) => void, signal: AbortSignal): void
}

/** After this silence, the number of a reader that sends no Enter is complete. */
const pause = 300
/** Readers that end with CR and LF press Enter twice, slow ones with a gap. Nobody presses a button so soon after a card. */
const secondEnter = 200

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

/** `isTaken` keeps the key from the page; `card` is the number that Enter or Tab has closed. */
export function readKey(
  typing: Typing,
  press: KeyPress,
): { typing: Typing; isTaken: boolean; card: string | null } {
  if (press.inTextField || press.isShortcut) return { typing, isTaken: false, card: null }
  if (/^[0-9a-f]$/i.test(press.key)) {
    return { typing: { ...typing, text: typing.text + press.key }, isTaken: true, card: null }
  }
  // Some readers end with Tab, which would lead the focus out of the page.
  if (press.key !== 'Enter' && press.key !== 'Tab') return { typing, isTaken: false, card: null }
  if (typing.text) return { typing: { text: '', closedAt: press.at }, isTaken: true, card: typing.text }
  return { typing, isTaken: press.at - typing.closedAt < secondEnter, card: null }
}

/** Readers press the keys of an American keyboard: on a device that is set to Arabic, their "4" arrives as "٤". */
const keyOf = ({ key, code }: KeyboardEvent) => (key > '~' ? code.replace(/^(Digit|Key|Numpad)/, '') : key)

/**
 * Nobody can see a card's digits in a password, so they are removed even when no desk is listening. This holds for
 * dialogs only: on the sign-in page a password manager may type as quickly as a reader.
 */
const isPassword = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement &&
  target.autocomplete.endsWith('-password') &&
  target.closest('[role="dialog"]') !== null

export function browserCardKeys(): CardKeys {
  const desks = new Listeners<[text: string, closed: boolean]>()
  let typing = nothingTyped
  let timer: ReturnType<typeof setTimeout> | undefined
  const endWithPause = (lastKeyAt: number) => {
    const { text } = typing
    // On a busy page the reader's Enter may arrive only after this: it must not press a button.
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
    const read = readKey(typing, {
      key: keyOf(event),
      at: event.timeStamp,
      inTextField: target instanceof Element && target.matches(':read-write'),
      isShortcut,
    })
    typing = read.typing
    if (!read.isTaken) return
    // Enter would press the button that has the focus, and digits would choose in a list. Without a desk people choose
    // there with their own keyboard, so only the Enter after a whole number is kept from the page.
    const endsCard = event.key === 'Enter' && (read.card === null || read.card.length >= 4)
    if (desks.count > 0 || endsCard) keepFromPage(event)
    clearTimeout(timer)
    if (typing.text) timer = setTimeout(endWithPause, pause, event.timeStamp)
    if (read.card) desks.tell(read.card, true)
  }
  // A service worker has no document.
  globalThis.document?.addEventListener('keydown', press, { capture: true })

  return { listen: (typed, signal) => desks.add(typed, signal) }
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
