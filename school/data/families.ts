import { Random } from './random'
import type { Student } from './students'

export interface Family {
  id: string
  father: string
  mother: string
  phone: string
  fatherNik: string
  motherNik: string
  familyCard: string
  address: string
  /** The numbers of the parents' identity cards, as a USB reader types them. */
  cards: { ayah: string | null; ibu: string | null }
  children: Student[]
}

const mothers = 'Siti Aminah,Sri Lestari,Nur Khasanah,Endang Wahyuni,Tri Handayani,Umi Kulsum'.split(',')

/** The parents of the first two students. */
export const fatherCard = '3283263748'

/** The first two students are brother and sister. Every third family has no card yet. */
export function createFamilies(students: readonly Student[], seed: number): Family[] {
  const random = new Random(seed)
  const digits = (count: number) => Array.from({ length: count }, () => random.between(0, 9)).join('')
  const card = () => String(random.between(1_000_000_000, 2 ** 32 - 1))
  const households = [students.slice(0, 2), ...students.slice(2).map(student => [student])]
  return households.flatMap((children, index) => {
    const [eldest] = children
    if (!eldest) return []
    return {
      id: `wali-${index + 1}`,
      father: eldest.parent,
      mother: random.pick(mothers),
      phone: `0813${digits(8)}`,
      fatherNik: `3404${digits(12)}`,
      motherNik: `3404${digits(12)}`,
      familyCard: `3404${digits(12)}`,
      address: eldest.address,
      cards: {
        ayah: index === 0 ? fatherCard : index % 3 === 2 ? null : card(),
        ibu: index % 3 === 1 ? card() : null,
      },
      children,
    }
  })
}
