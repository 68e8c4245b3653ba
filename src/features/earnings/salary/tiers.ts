import type { IncentiveTier } from '@/core/kpi'
import { roundHalfAway } from '@/core/numbers'

/** Shown while the school sends none of its own. */
const builtInTiers: readonly IncentiveTier[] = [
  { grade: 'A+', minScore: 95, maxScore: 100, incentive: 500_000, label: 'Sangat Istimewa' },
  { grade: 'A', minScore: 90, maxScore: 94.99, incentive: 400_000, label: 'Sangat Baik' },
  { grade: 'B', minScore: 80, maxScore: 89.99, incentive: 300_000, label: 'Baik' },
  { grade: 'C', minScore: 70, maxScore: 79.99, incentive: 0, label: 'Cukup' },
  { grade: 'D', minScore: 60, maxScore: 69.99, incentive: 0, label: 'Kurang' },
  { grade: 'E', minScore: 0, maxScore: 59.99, incentive: 0, label: 'Perlu Pembinaan' },
]

export interface TierRow extends IncentiveTier {
  readonly range: string
  /** The score belongs here. */
  readonly isOwn: boolean
}

/** The best first, as the school sends them. */
export function tierRows(tiers: readonly IncentiveTier[], score: number | null): readonly TierRow[] {
  const isBuiltIn = tiers.length === 0
  return (isBuiltIn ? builtInTiers : tiers).map(tier => ({
    ...tier,
    range: isBuiltIn ? rangeOf(tier).replace('.', ',') : rangeOf(tier),
    isOwn: score !== null && isWithin(score, tier),
  }))
}

function rangeOf({ minScore, maxScore }: IncentiveTier): string {
  if (minScore <= 0 && maxScore < 60) return `Di bawah ${roundHalfAway(maxScore)}`
  const end = maxScore >= 100 ? '100' : maxScore.toFixed(2).replace('.00', '')
  return `${roundHalfAway(minScore)} – ${end}`
}

/** Tiers end at two decimals: what lies between one's end and the next one's beginning belongs to the lower. */
const isWithin = (score: number, { grade, minScore, maxScore }: IncentiveTier) =>
  score >= minScore && (grade === 'A+' ? score <= 100 : score < maxScore + 0.01)
