import { readJsonMap } from '@/core/json'
import type { KeptKey, Preferences } from '@/platform/preferences'
import type { ScreenTimeCounter } from '@/platform/screen-time'

const OWNER: KeptKey = 'screen_time_counter_of'

/** One guard's shift; the empty text stands for a shift without a schedule. */
export interface Shift {
  readonly userId: string
  readonly scheduleId: string
}

/**
 * The device has one counter, and it goes on when a guard signs out without a check-out. This remembers whose
 * seconds they are, so that the next guard is not charged with them.
 */
export class ShiftCounter {
  constructor(
    private readonly device: ScreenTimeCounter,
    private readonly preferences: Preferences,
  ) {}

  /** Goes on counting for the same shift; for another one it begins anew, on top of what that one has used. */
  async start(shift: Shift, usedSeconds: number, isNewShift: boolean): Promise<void> {
    const goesOn = !isNewShift && (await this.#baseFor(shift)) !== null
    if (!goesOn) await this.preferences.set(OWNER, JSON.stringify({ ...shift, base: usedSeconds }))
    await this.device.start({ ...shift, resetCounter: !goesOn })
  }

  /** What the device counts while this person uses it is charged to nobody else. */
  async leaveOthers(userId: string): Promise<void> {
    const owner = readJsonMap(await this.preferences.text(OWNER))
    if (owner && owner.userId !== userId) await this.preferences.set(OWNER, '{}')
  }

  /** The shift's seconds; null when the counter ran for another one, or gives no answer. */
  secondsOf(shift: Shift): Promise<number | null> {
    return this.#read(shift, () => this.device.seconds())
  }

  storedSecondsOf(shift: Shift): Promise<number | null> {
    return this.#read(shift, () => this.device.storedSeconds())
  }

  stop(shift: Shift): Promise<number | null> {
    return this.#read(shift, () => this.device.stop())
  }

  async isRunningFor(shift: Shift): Promise<boolean> {
    return (await this.device.isRunning()) && (await this.#baseFor(shift)) !== null
  }

  async #read(shift: Shift, ask: () => Promise<number | null>): Promise<number | null> {
    const base = await this.#baseFor(shift)
    const counted = await ask()
    return base === null || counted === null ? null : base + counted
  }

  async #baseFor({ userId, scheduleId }: Shift): Promise<number | null> {
    const owner = readJsonMap(await this.preferences.text(OWNER))
    // The counter was started by an older version, which did not store whose it is.
    if (!owner) return 0
    return owner.userId === userId && owner.scheduleId === scheduleId ? Number(owner.base) : null
  }
}
