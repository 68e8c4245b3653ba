import {
  filterSantriAktif,
  filterSantriBySearch,
  localDatabaseProvider,
  type SantriModel,
  withoutFace,
} from '@/core/database'
import { type Container, Latest, Notifier, notifierProvider } from '@/core/state'

const PAUSE_MS = 300

interface StudentSearchState {
  readonly text: string
  readonly stage: 'idle' | 'searching' | 'done' | 'failed'
  /** The last search's students; they stay while the next one runs. */
  readonly results: readonly SantriModel[]
}

const empty: StudentSearchState = { text: '', stage: 'idle', results: [] }

/** Finds active students on the device by a part of their name or number. */
export class StudentSearch extends Notifier<StudentSearchState> {
  readonly #latest = new Latest()
  /** Read once for all letters of a search: with their face data, thousands of students take a while. */
  #students: Promise<SantriModel[]> | null = null

  constructor(container: Container) {
    super(container, empty)
  }

  scheduleStudentSearch(text: string): void {
    const turn = this.#latest.next()
    if (text.trim().length < 2) {
      this.#students = null
      this.state = { ...empty, text }
      return
    }
    this.patch({ text, stage: 'searching' })
    setTimeout(async () => {
      if (!turn.isCurrent) return
      const results = await this.findActiveStudents(text).catch(() => null)
      if (turn.isCurrent) this.patch({ stage: results ? 'done' : 'failed', results: results ?? [] })
    }, PAUSE_MS)
  }

  clearStudentSearch(): void {
    this.scheduleStudentSearch('')
  }

  async findActiveStudents(text: string): Promise<SantriModel[]> {
    this.#students ??= this.container
      .get(localDatabaseProvider)
      .santriCollection.find(filterSantriAktif, withoutFace)
      .all()
    try {
      const students = await this.#students
      // The students have not been downloaded yet, so nobody can say that there is no such student.
      if (students.length === 0) throw new Error('There are no students yet')
      return students.filter(filterSantriBySearch(text.trim()).matches)
    } catch (error) {
      this.#students = null
      throw error
    }
  }

  protected override start(watching: AbortSignal): void {
    watching.addEventListener('abort', () => this.#latest.cancel())
  }
}

/** One for each picker: a form may lie below another one. */
export const studentSearch = () => notifierProvider((_watch, container) => new StudentSearch(container))
