import type { ReactNode } from 'react'
import { type Container, Notifier, notifierProvider, provider } from '@/core/state'
import { type BrowserHistory, browserHistory, HistoryMirror } from './history-mirror'
import { type PageLocation, readLocation } from './location'

export interface Page extends PageLocation {
  readonly key: number
  readonly location: string
  /** Lies inside the frame with the bottom navigation. */
  readonly inShell: boolean
  readonly content: ReactNode
}

export interface RouteTable {
  /** The page for a location, or none when no route has its path. */
  build(location: PageLocation): { inShell: boolean; content: ReactNode } | null
  /** Whether the path has a screen in this version. */
  has(path: string): boolean
  /** Whether the person who is signed in may open the path now. */
  allows(path: string): boolean
  /** Where to go instead, or none to let the navigation through. May wait until it can decide. */
  redirect(location: PageLocation): string | null | Promise<string | null>
  readonly notFound: ReactNode
}

/** Filled by the application's route table when the container is made. */
export const routeTableProvider = provider<RouteTable>(() => ({
  build: () => null,
  has: () => false,
  allows: () => true,
  redirect: () => null,
  notFound: null,
}))

export const browserHistoryProvider = provider<BrowserHistory>(browserHistory)

interface PageStackState {
  readonly pages: readonly Page[]
}

const maxRedirects = 5

/**
 * The pages on top of one another. A pushed page leaves the one below it mounted, with its form and scroll
 * as they were.
 */
export class PageStack extends Notifier<PageStackState> {
  readonly #results = new Map<number, (result: unknown) => void>()
  readonly #backHandlers: (() => boolean)[] = []
  readonly #mirror: HistoryMirror
  #lastKey = 0
  #navigation = 0

  constructor(container: Container) {
    super(container, { pages: [] })
    this.#mirror = new HistoryMirror(
      container.get(browserHistoryProvider),
      () => this.#stepsBack,
      steps => this.#wentBack(steps),
      container.disposed,
    )
  }

  get top(): Page | undefined {
    return this.state.pages.at(-1)
  }

  /** Replaces the whole stack. */
  go(location: string): Promise<boolean> {
    return this.#open(location, page => this.#setPages([page]))
  }

  /** Puts a page in the place of the one on top. */
  replace(location: string): Promise<boolean> {
    return this.#open(location, (page, redirected) =>
      this.#setPages(redirected ? [page] : [...this.state.pages.slice(0, -1), page]),
    )
  }

  /** Puts a page on top; completes with its result, or with none when it was left without one. */
  push<T = unknown>(location: string): Promise<T | undefined> {
    // The second tap of a double tap may arrive before the new page is drawn.
    if (location === this.top?.location) return Promise.resolve(undefined)
    return new Promise(resolve => {
      this.#open(location, (page, redirected) => {
        if (redirected) {
          this.#setPages([page])
          resolve(undefined)
        } else this.#put(page, resolve as (result: unknown) => void)
      }).then(opened => {
        if (!opened) resolve(undefined)
      })
    })
  }

  /** Puts content on top that has no address of its own, such as a camera or a photo. */
  pushContent<T = unknown>(content: ReactNode): Promise<T | undefined> {
    return new Promise(resolve => {
      const page = { key: ++this.#lastKey, location: '', ...readLocation(''), inShell: false, content }
      this.#put(page, resolve as (result: unknown) => void)
    })
  }

  get canPop(): boolean {
    return this.state.pages.length > 1
  }

  /** How many back gestures stay inside the application: one for each page, and one home from another tab. */
  get #stepsBack(): number {
    const [first] = this.state.pages
    if (!first) return 0
    const isAwayFromHome = first.inShell && first.path !== '/'
    return this.state.pages.length - (isAwayFromHome ? 0 : 1)
  }

  pop(result?: unknown): void {
    const page = this.top
    if (!page || !this.canPop) return
    this.#results.get(page.key)?.(result)
    this.#setPages(this.state.pages.slice(0, -1))
  }

  popOrGo(fallback = '/'): void {
    if (this.canPop) this.pop()
    else this.go(fallback)
  }

  /** Runs the guard again for what is open, after the session or the role has changed. */
  async recheck(): Promise<void> {
    const navigation = this.#navigation
    for (const page of this.state.pages) {
      const instead = page.location && (await this.#redirectOf(page))
      if (navigation !== this.#navigation) return
      if (instead) {
        await this.go(instead)
        return
      }
    }
  }

  /**
   * Adds a handler that is asked before the back gesture leaves a page. When it returns true, the page stays. The
   * newest handler is asked first. Returns a function that removes it.
   */
  onBack(handler: () => boolean): () => void {
    this.#backHandlers.push(handler)
    return () => {
      const index = this.#backHandlers.indexOf(handler)
      if (index >= 0) this.#backHandlers.splice(index, 1)
    }
  }

  /** What a back control in a page does: the same as the gesture. */
  back(fallback?: string): void {
    if (!this.#handledBack()) this.popOrGo(fallback)
  }

  async #open(location: string, show: (page: Page, redirected: boolean) => void): Promise<boolean> {
    const navigation = ++this.#navigation
    let target = location
    for (let redirects = 0; redirects < maxRedirects; redirects++) {
      const instead = await this.#redirectOf(readLocation(target))
      if (navigation !== this.#navigation) return false
      if (!instead) break
      target = instead
    }
    show(this.#build(target), target !== location)
    return true
  }

  #redirectOf(location: PageLocation): string | null | Promise<string | null> {
    return this.container.get(routeTableProvider).redirect(location)
  }

  #build(location: string): Page {
    const table = this.container.get(routeTableProvider)
    const where = readLocation(location)
    const built = table.build(where) ?? { inShell: false, content: table.notFound }
    return { key: ++this.#lastKey, location, ...where, ...built }
  }

  #put(page: Page, resolve: (result: unknown) => void): void {
    this.#results.set(page.key, resolve)
    this.#setPages([...this.state.pages, page])
  }

  #setPages(pages: readonly Page[]): void {
    const staying = new Set(pages.map(page => page.key))
    this.state = { pages }
    for (const [key, resolve] of this.#results) {
      if (staying.has(key)) continue
      this.#results.delete(key)
      resolve(undefined)
    }
    this.#mirror.follow()
  }

  #wentBack(steps: number): void {
    for (let step = 0; step < steps; step++) {
      if (this.#handledBack()) return
      if (this.#stepsBack > 0) this.popOrGo()
    }
  }

  #handledBack(): boolean {
    return this.#backHandlers.toReversed().some(handler => handler())
  }
}

export const pageStackProvider = notifierProvider((_watch, container) => new PageStack(container))
