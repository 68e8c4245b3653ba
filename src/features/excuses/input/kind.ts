import type { ComponentType, ReactNode } from 'react'
import type { SantriModel } from '@/core/database'
import type { JsonMap } from '@/core/json'
import type { Container } from '@/core/state'
import type { WibTime } from '@/core/time'
import type { ExcuseListProvider, ExcuseRecord } from './excuse-list'

/** What one kind of excuse adds to the screen that all have in common. `F` holds its part of the form. */
export interface ExcuseKind<F> {
  /** As the school's addresses name it. */
  readonly name: 'haid' | 'sakit' | 'tugas'
  /** Also a part of other texts: "Belum Ada Data Udzur Haid", "SIMPAN UDZUR HAID". */
  readonly title: string
  readonly accent: string
  readonly icon: ReactNode
  readonly emptyIcon: ReactNode
  /** The text and colour for an excuse that still goes on. */
  readonly ongoing: string
  readonly ongoingColour: string
  readonly inputTab: string
  readonly card: CardKind
  readonly finish: FinishKind
  /** Lets the new end be chosen; the result is what the school is sent. */
  readonly chooseExtension: (container: Container, record: ExcuseRecord) => Promise<JsonMap | undefined>
  readonly form: FormKind<F>
}

interface CardKind {
  readonly facts: (record: ExcuseRecord) => readonly string[]
  readonly period: (record: ExcuseRecord) => string
  /** Given where an excuse can also be extended after its end. */
  readonly canExtendAfterEnd?: (record: ExcuseRecord, today: WibTime) => boolean
  readonly moreActions?: (record: ExcuseRecord, list: ExcuseListProvider) => ReactNode
  readonly open?: (container: Container, record: ExcuseRecord) => void
}

interface FinishKind {
  readonly variant: 'contained' | 'outlined'
  readonly button: string
  readonly title: string
  /** "Apakah santri ... sudah sembuh?" */
  readonly state: string
  readonly confirm: string
}

export interface FormKind<F> {
  readonly icon: ReactNode
  readonly title: string
  readonly subtitle: string
  readonly studentLabel: string
  readonly noteLabel: string
  readonly noteHint: string
  readonly initial: (today: WibTime) => F
  /** Texts that must not be blank, with the message for a blank one. They are emptied once the excuse is recorded. */
  readonly required: { readonly [K in keyof F]?: string }
  /** The message when no student was chosen or a text is missing. */
  readonly refusal: string
  readonly findFault?: (form: F) => string | null
  readonly body: (form: F) => Readonly<Record<string, string>>
  /** The message after a success, unless the school sends its own. */
  readonly saved: string
  readonly onSaved?: (container: Container, student: SantriModel, form: F) => void
  /** The entries beside the student, and those beside the note. */
  readonly What?: ComponentType<FieldsProps<F>>
  readonly When: ComponentType<FieldsProps<F>>
}

export interface FieldsProps<F> {
  form: F
  change: (part: Partial<F>) => void
  problemOf: (key: keyof F) => string | null
  selectedStudent: SantriModel | null
  /** For the calendars that an entry opens. */
  accent: string
}
