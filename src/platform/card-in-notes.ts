/** Nobody types so many digits so quickly; a reader takes a few milliseconds for each. */
const shortest = 4
const quickOnAverage = 50
/** A computer that is busy lets even a reader wait now and then. */
const longestGap = 100

type Field = HTMLTextAreaElement | HTMLInputElement

interface Run {
  readonly field: Field
  /** Where it began, and what it has replaced there. */
  readonly start: number
  readonly replaced: string
  readonly startedAt: number
  text: string
  lastAt: number
}

/**
 * The number of a card that was held to the reader while somebody wrote a note or a password. It is known by its
 * pace, so its first digits stand in the text already: `take` removes them again.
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

  /** Gives the number, and the text back as it was; none when a person has typed. */
  take(): string | null {
    const run = this.#run
    this.#run = null
    if (!run || run.text.length < shortest || !/\d/.test(run.text)) return null
    if ((run.lastAt - run.startedAt) / (run.text.length - 1) > quickOnAverage) return null
    const { field, start, text, replaced } = run
    if (field.value.slice(start, start + text.length) !== text) return null
    field.setRangeText(replaced, start, start + text.length, 'end')
    field.dispatchEvent(new Event('input', { bubbles: true }))
    return text
  }
}
