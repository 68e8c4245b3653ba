import type { ReactNode } from 'react'
import { type Container, Notifier, notifierProvider } from '@/core/state'
import { pageStackProvider } from '../pages'
import { closeOnBack } from './close-on-back'

export type Close<T> = (result?: T) => void

export interface OverlayOptions {
  /** The name for screen readers. A dialog with a `DialogTitle` takes its name from there. */
  label?: string
  /** False keeps a tap beside it from closing it. The back gesture always closes: nobody is locked in. */
  dismissible?: boolean
  /** The widest it gets, in points. */
  width?: number
}

export interface Overlay extends Required<Omit<OverlayOptions, 'label'>>, Pick<OverlayOptions, 'label'> {
  readonly key: number
  readonly kind: 'dialog' | 'sheet'
  readonly open: boolean
  readonly content: ReactNode
  readonly close: Close<unknown>
}

/**
 * Dialogs and sheets, opened from anywhere, each giving a promise of its result. Closing one any other way
 * than by its own controls means "no result".
 */
export class Overlays extends Notifier<readonly Overlay[]> {
  #lastKey = 0

  constructor(container: Container) {
    super(container, [])
  }

  dialog<T>(content: (close: Close<T>) => ReactNode, options?: OverlayOptions): Promise<T | undefined> {
    return this.#open('dialog', content, options)
  }

  /** Comes up from the lower edge. */
  sheet<T>(content: (close: Close<T>) => ReactNode, options?: OverlayOptions): Promise<T | undefined> {
    return this.#open('sheet', content, options)
  }

  closeAll(): void {
    for (const overlay of this.state) overlay.close()
  }

  /** Called when the closing animation has ended. */
  remove(key: number): void {
    this.state = this.state.filter(overlay => overlay.key !== key)
  }

  #open<T>(
    kind: Overlay['kind'],
    content: (close: Close<T>) => ReactNode,
    { label, dismissible = true, width = kind === 'sheet' ? 640 : 440 }: OverlayOptions = {},
  ): Promise<T | undefined> {
    return new Promise(resolve => {
      const key = ++this.#lastKey
      const ending = new AbortController()
      const close: Close<T> = result => {
        if (ending.signal.aborted) return
        ending.abort()
        this.state = this.state.map(each => (each.key === key ? { ...each, open: false } : each))
        resolve(result)
      }
      const overlay = { key, kind, open: true, label, dismissible, width, content: content(close), close }
      closeOnBack(this.container.get(pageStackProvider.notifier), () => close(), ending.signal)
      this.state = [...this.state, overlay as Overlay]
    })
  }
}

export const overlaysProvider = notifierProvider((_watch, container) => new Overlays(container))
