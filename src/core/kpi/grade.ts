import type { IncentiveTier } from './state'

interface Grade {
  readonly grade: string
  readonly label: string
}

/** Used where the school names no tiers. */
const kpiGradeScale: readonly (Grade & { readonly from: number })[] = [
  { from: 95, grade: 'A+', label: 'Sangat Istimewa' },
  { from: 90, grade: 'A', label: 'Sangat Baik' },
  { from: 80, grade: 'B', label: 'Baik' },
  { from: 70, grade: 'C', label: 'Cukup' },
  { from: 60, grade: 'D', label: 'Kurang' },
]
const lowest: Grade = { grade: 'E', label: 'Perlu Pembinaan' }

/** For a school that sends a grade without its label. */
export const gradeLabel = (grade: string): string =>
  (kpiGradeScale.find(each => each.grade === grade) ?? lowest).label

export function gradeOf(score: number, tiers: readonly IncentiveTier[]): Grade {
  return tiers.find(tier => reaches(score, tier)) ?? kpiGradeScale.find(({ from }) => score >= from) ?? lowest
}

/** Tiers end at two decimals: 94.995 still belongs to the one that ends at 94.99. */
function reaches(score: number, { minScore, maxScore }: IncentiveTier): boolean {
  return score >= minScore && score <= (maxScore >= 100 ? 100 : maxScore + 0.009)
}
