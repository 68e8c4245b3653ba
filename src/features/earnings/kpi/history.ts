import { roundHalfAway } from '@/core/numbers'
import type { KpiHistoryItem } from './kpi-saya'

/** Sums up all months, formatted for the screen. */
export function summaryOf(history: readonly KpiHistoryItem[]) {
  const scores = history.map(({ finalScore }) => finalScore)
  const bonus = history.reduce((sum, { totalBonus }) => sum + totalBonus, 0)
  return {
    average: (scores.reduce((sum, score) => sum + score, 0) / scores.length).toFixed(1),
    best: Math.max(...scores).toFixed(1),
    bonus: bonus < 1_000_000 ? `${roundHalfAway(bonus / 1000)}rb` : `${(bonus / 1_000_000).toFixed(1)}jt`,
  }
}

/** How many points a month lies above the one before it; null for the first month. */
export function changeOf(history: readonly KpiHistoryItem[], index: number): number | null {
  const [month, before] = [history[index], history[index + 1]]
  return month && before ? month.finalScore - before.finalScore : null
}

export function changeText(change: number | null): string {
  if (change === null) return '—'
  return change === 0 ? '0' : `${change > 0 ? '+' : ''}${change.toFixed(1)}`
}

/** In points. A month without any score still has a bar to be seen. */
export function barHeight(score: number, best: number): number {
  return best > 0 ? Math.min(Math.max((score / best) * 80, 4), 80) : 4
}
