/** What the display does for a desk that must stay awake. */
export interface Screen {
  /** Rejects when the device refuses; it is asked again when the page comes back into sight. */
  keepOn(on: boolean): Promise<void>
  /** A refusal leaves the page as it is. */
  setFullScreen(on: boolean): Promise<void>
  /** Works in full screen only. A refusal, as on every desktop computer, changes nothing. */
  setLandscape(on: boolean): Promise<void>
}

/** What Chromium can do beyond the types that TypeScript knows. */
type LockableOrientation = ScreenOrientation & { lock(to: 'landscape'): Promise<void> }

/** Safari lacks some of these functions, which counts as a refusal, too. */
const unlessRefused = (turn: () => Promise<void>) => turn().catch(() => {})

export function browserScreen(): Screen {
  let isWanted = false
  let lock: WakeLockSentinel | undefined

  const isHeld = () => lock?.released === false

  // The browser lets go of the lock whenever the page is out of sight.
  const acquire = async () => {
    if (document.visibilityState !== 'visible' || isHeld()) return
    const acquired = await navigator.wakeLock.request('screen')
    if (isWanted && !isHeld()) lock = acquired
    else await acquired.release()
  }
  globalThis.document?.addEventListener('visibilitychange', () => {
    if (isWanted) acquire().catch(() => {})
  })

  return {
    async keepOn(on) {
      isWanted = on
      if (on) return acquire()
      await lock?.release()
    },
    async setFullScreen(on) {
      if (on === (document.fullscreenElement !== null)) return
      await unlessRefused(async () =>
        on ? document.documentElement.requestFullscreen({ navigationUI: 'hide' }) : document.exitFullscreen(),
      )
    },
    async setLandscape(on) {
      const orientation = screen.orientation as LockableOrientation
      await unlessRefused(async () => (on ? orientation.lock('landscape') : orientation.unlock()))
    },
  }
}

/** `switches` holds every call of `keepOn`. */
export function scriptedScreen() {
  const screen = {
    isKeptOn: false,
    isFullScreen: false,
    isLandscape: false,
    switches: [] as boolean[],
    fails: null as Error | null,
    async keepOn(on: boolean) {
      screen.switches.push(on)
      if (screen.fails) throw screen.fails
      screen.isKeptOn = on
    },
    async setFullScreen(on: boolean) {
      screen.isFullScreen = on
    },
    async setLandscape(on: boolean) {
      screen.isLandscape = on
    },
  }
  return screen
}
