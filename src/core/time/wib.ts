/** In milliseconds. */
export const MINUTE = 60_000
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR
const WIB_OFFSET = 7 * HOUR

/**
 * What the school's clock and calendar show: Western Indonesian Time, UTC+7 all year. Not an instant;
 * `wibToUtc` gives that. Two of them compare with `<` and `>`, and never with a `Date`.
 */
export class WibTime {
  private readonly fields: Date

  /** Parts beyond their range carry over: day 0 is the last day of the month before. Months count from 1. */
  constructor(year: number, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0) {
    const fields = new Date(0)
    // Not Date.UTC, which takes year 99 for 1999.
    fields.setUTCFullYear(year, month - 1, day)
    fields.setUTCHours(hour, minute, second, millisecond)
    this.fields = fields
  }

  get year() {
    return this.fields.getUTCFullYear()
  }
  get month() {
    return this.fields.getUTCMonth() + 1
  }
  get day() {
    return this.fields.getUTCDate()
  }
  get hour() {
    return this.fields.getUTCHours()
  }
  get minute() {
    return this.fields.getUTCMinutes()
  }
  get second() {
    return this.fields.getUTCSeconds()
  }
  get millisecond() {
    return this.fields.getUTCMilliseconds()
  }
  /** Monday is 1, Sunday 7. */
  get weekday() {
    return this.fields.getUTCDay() || 7
  }
  /** Minutes since midnight. */
  get minuteOfDay() {
    return this.hour * 60 + this.minute
  }

  startOfDay(): WibTime {
    return new WibTime(this.year, this.month, this.day)
  }
  plusDays(days: number): WibTime {
    return this.plusMinutes(days * 24 * 60)
  }
  plusMinutes(minutes: number): WibTime {
    return toWib(new Date(wibToUtc(this).getTime() + minutes * MINUTE))
  }
  /** Minutes from the other one to this one, with a fraction for the seconds. */
  minutesSince(earlier: WibTime): number {
    return (this.valueOf() - earlier.valueOf()) / MINUTE
  }
  /** Midnights between the other one's day and this one's. */
  daysSince(earlier: WibTime): number {
    return (this.startOfDay().valueOf() - earlier.startOfDay().valueOf()) / DAY
  }

  valueOf(): number {
    return this.fields.getTime()
  }
}

/** The school's clock at an instant. */
export function toWib(instant: Date = new Date()): WibTime {
  return new WibTime(1970, 1, 1, 0, 0, 0, instant.getTime() + WIB_OFFSET)
}

/** The instant at which the school's clock shows this. */
export function wibToUtc(time: WibTime): Date {
  return new Date(time.valueOf() - WIB_OFFSET)
}

/** The day of the school in which the moment lies, as instants; `end` is the next day's first. */
export function dayWindow(moment: Date | WibTime = new Date()): { start: Date; end: Date } {
  const start = wibToUtc(asWib(moment).startOfDay())
  return { start, end: new Date(start.getTime() + DAY) }
}

export function asWib(moment: Date | WibTime): WibTime {
  return moment instanceof Date ? toWib(moment) : moment
}
