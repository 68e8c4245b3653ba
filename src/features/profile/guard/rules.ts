export type Tone = 'good' | 'fair' | 'poor'

export function scoreLabel(score: number): string {
  if (score >= 90) return 'Sangat Baik'
  return score >= 80 ? 'Baik' : 'Cukup'
}

export function toneOf(score: number): Tone {
  if (score >= 90) return 'good'
  return score >= 75 ? 'fair' : 'poor'
}
