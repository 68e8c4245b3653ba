import { parseIntTrimmed } from '@/core/numbers'
import { formatWib, WibTime } from '@/core/time'

/** "2025-08" as "Agustus 2025"; any other text stays as it is. */
export const formatKpiPeriod = (period: string): string => withMonth(period, 'MMMM')

/** "Ags 2025": under a chart August has the short form of its own that people here write. */
export const formatKpiPeriodShort = (period: string): string =>
  withMonth(period, 'MMM').replace(/^Agu /, 'Ags ')

function withMonth(period: string, pattern: string): string {
  const [year = '', monthText = '', ...more] = period.split('-')
  const month = parseIntTrimmed(monthText)
  if (period.length !== 7 || more.length > 0 || month === null || month < 1 || month > 12) return period
  return `${formatWib(new WibTime(2000, month), pattern)} ${year}`
}
