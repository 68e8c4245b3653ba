import type { ReactNode } from 'react'
import { type Container, Notifier, notifierProvider } from '@/core/state'

export interface Snackbar {
  readonly text: string
  readonly icon?: ReactNode
  /** The background; dark grey when not given. Text on it is white unless `textColour` says otherwise. */
  readonly colour?: string
  readonly textColour?: string
  readonly durationMs?: number
  readonly action?: { label: string; run: () => void }
  /** Names the attempt that the message is about. The outcome of the next attempt replaces the message. */
  readonly about?: string
}

interface Shown extends Snackbar {
  readonly key: number
}

/** One message at a time; the newest replaces the one that is showing, and outlasts the screen that sent it. */
export class Snackbars extends Notifier<Shown | null> {
  #lastKey = 0
  #hiding: ReturnType<typeof setTimeout> | undefined

  constructor(container: Container) {
    super(container, null)
  }

  show(snackbar: Snackbar | string): void {
    const given = typeof snackbar === 'string' ? { text: snackbar } : snackbar
    clearTimeout(this.#hiding)
    this.state = { ...given, key: ++this.#lastKey }
    this.#hiding = setTimeout(() => this.hide(), given.durationMs ?? 4000)
  }

  hide(): void {
    clearTimeout(this.#hiding)
    this.state = null
  }
}

export const snackbarsProvider = notifierProvider((_watch, container) => new Snackbars(container))
