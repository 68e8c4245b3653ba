/** This many keys in quick succession come from a reader: nobody types so quickly. */
const shortest = 4
/** Four fingers can roll over "1234" as quickly as a reader, and nobody would see it vanish from a password. */
const shortestInPassword = 8
const quickOnAverage = 50
/** On a busy computer even a reader's keys may come this far apart. */
const longestGap = 100

type Field = HTMLTextAreaElement | HTMLInputElement

interface Run {
  readonly field: Field
  /** Where the digits begin in the text, and the selected text that they have replaced. */
  readonly start: number
  readonly replaced: string
  readonly startedAt: number
  text: string
  lastAt: number
}

/**
 * Finds a card's number that a reader types into a note or a password. Only its speed tells it from a person's
 * typing, so by then it already stands in the text: `take` removes it again.
 */
export class CardInNotes {
  #run: Run | null = null

  /** Hears a key before the page does; gives whether it may belong to a card. */
  hear(field: Field, { key, repeat, timeStamp }: KeyboardEvent): boolean {
    // Readers type capital letters with Shift.
    if (key === 'Shift') return this.#run !== null
    const run = this.#run
    if (!/^[0-9a-f]$/i.test(key) || repeat) this.#run = null
    else if (run?.field === field && timeStamp - run.lastAt <= longestGap) {
      run.text += key
      run.lastAt = timeStamp
    } else {
      const start = field.selectionStart ?? 0
      const replaced = field.value.slice(start, field.selectionEnd ?? start)
      this.#run = { field, start, replaced, startedAt: timeStamp, text: key, lastAt: timeStamp }
    }
    return this.#run !== null
  }

  /** Gives the card's number and restores the text; null when a person has typed. */
  take(): string | null {
    const run = this.#run
    this.#run = null
    if (!run) return null
    const { field, start, text, replaced } = run
    const least = field instanceof HTMLTextAreaElement ? shortest : shortestInPassword
    if (text.length < least || !/\d/.test(text)) return null
    if ((run.lastAt - run.startedAt) / (text.length - 1) > quickOnAverage) return null
    if (field.value.slice(start, start + text.length) !== text) return null
    field.setRangeText(replaced, start, start + text.length, 'end')
    field.dispatchEvent(new Event('input', { bubbles: true }))
    return text
  }
}
