import type { DashboardState } from './state'

export type Statistics = Readonly<Record<'sakit' | 'izin' | 'alpha' | 'totalSantri', number>>

/** Who may ask the school for its numbers of the day. */
export function seesStatistics(role: string): boolean {
  return ['guru', 'ubudiyah'].includes(role) || /admin|pengurus/.test(role)
}

/** A missing number is 0; anything that is no whole number is an error. */
export function readStatistics(reply: object): Statistics {
  const number = (name: keyof Statistics) => {
    const value = (reply as Readonly<Record<string, unknown>>)[name] ?? 0
    if (!Number.isInteger(value))
      throw new TypeError(`"${name}" is no whole number: ${JSON.stringify(value)}`)
    return value as number
  }
  return {
    sakit: number('sakit'),
    izin: number('izin'),
    alpha: number('alpha'),
    totalSantri: number('totalSantri'),
  }
}

export function countersOf({ sakit, izin, alpha, totalSantri }: Partial<Statistics>) {
  return {
    sakitCount: sakit ?? 0,
    izinCount: izin ?? 0,
    alphaCount: alpha ?? 0,
    totalSantri: totalSantri ?? 0,
  } satisfies Partial<DashboardState>
}
