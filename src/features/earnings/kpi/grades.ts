import { gradeOf } from '@/core/kpi'

const colours = [
  { from: 90, letter: 'A', colour: '#286958' },
  { from: 80, letter: 'B', colour: '#765A1B' },
  { from: 70, letter: 'C', colour: '#E07000' },
  { from: 60, letter: 'D', colour: '#BA1A1A' },
]
const grey = '#757575'

/** "A+" has the colour of "A". */
export const kpiGradeColor = (grade: string): string =>
  colours.find(({ letter }) => grade.startsWith(letter))?.colour ?? grey

export const kpiScoreColor = (score: number): string =>
  colours.find(({ from }) => score >= from)?.colour ?? grey

export const gradeLetterForScore = (score: number): string => gradeOf(score, []).grade

/** What staff get for a grade. Guards have a scheme of their own, on their salary page. */
const staffIncentives = new Map([
  ['A+', 'Rp 900.000'],
  ['A', 'Rp 800.000'],
  ['B', 'Rp 650.000'],
  ['C', 'Rp 450.000'],
  ['D', 'Rp 250.000'],
])

export function staffIncentiveLabel(grade: string): string {
  const incentive = staffIncentives.get(grade)
  return incentive ? `Insentif Bulanan: ${incentive}` : 'Insentif: Rp 0'
}
