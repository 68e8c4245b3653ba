import type { Screen } from '@/platform/screen'

/** Keeps the display awake while at least one desk screen is open and the application is in sight. */
export class WakelockManager {
  refCount = 0
  suspended = false

  constructor(private readonly screen: Pick<Screen, 'keepOn'>) {}

  async acquireAlwaysOnScreen(): Promise<void> {
    this.refCount += 1
    if (this.refCount > 1 || this.suspended) {
      log(`Always-on screen retained (refCount: ${this.refCount})`)
      return
    }
    try {
      await this.screen.keepOn(true)
      log(`Always-on screen ENABLED (refCount: ${this.refCount})`)
    } catch (error) {
      console.warn(`⚠️ [Wakelock] Failed to enable always-on: ${error}`)
    }
  }

  async releaseAlwaysOnScreen(): Promise<void> {
    this.refCount = Math.max(0, this.refCount - 1)
    if (this.refCount > 0) {
      log(`Always-on screen still active (refCount: ${this.refCount})`)
      return
    }
    this.suspended = false
    try {
      await this.screen.keepOn(false)
      log('Always-on screen DISABLED (refCount: 0)')
    } catch (error) {
      console.warn(`⚠️ [Wakelock] Failed to disable always-on: ${error}`)
    }
  }

  async suspendWakelockInBackground(): Promise<void> {
    if (this.refCount === 0 || this.suspended) return
    this.suspended = true
    await this.#switch(false, 'Suspended in background (retaining refCount: ')
  }

  async restoreWakelockOnResume(): Promise<void> {
    if (this.refCount === 0 || !this.suspended) return
    this.suspended = false
    await this.#switch(true, 'Restored from background (refCount: ')
  }

  async #switch(on: boolean, done: string): Promise<void> {
    const switched = this.screen.keepOn(on).then(() => log(`${done}${this.refCount})`))
    await switched.catch(() => {})
  }
}

const log = (line: string) => console.debug(`💡 [Wakelock] ${line}`)
