import { localDataServiceProvider, WatchedRecords, withoutFace } from '@/core/database'
import { type Container, Notifier, notifierProvider, provider } from '@/core/state'
import {
  ACTIVE,
  applyDirectoryFilters,
  atOpening,
  choicesOf,
  compareByName,
  type DirectoryFilter,
  statusMenuEntries,
} from './filter'

const PAGE = 40

/** Everybody on this device, by name. */
export const allStudentsProvider = notifierProvider((watch, container) => {
  const db = watch(localDataServiceProvider)
  return new WatchedRecords(container, async () => (await db.getAllSantri(withoutFace)).sort(compareByName))
})

interface DirectoryState extends DirectoryFilter {
  readonly visibleCount: number
}

/** The search and the filters. They start afresh at each opening. */
export class Directory extends Notifier<DirectoryState> {
  constructor(container: Container) {
    super(container, { ...atOpening, visibleCount: PAGE })
  }

  protected override start(): void {
    this.state = { ...atOpening, visibleCount: PAGE }
  }

  filterBy(change: Partial<DirectoryFilter>): void {
    this.state = { ...this.state, ...change, visibleCount: PAGE }
  }

  resetFilters(): void {
    this.filterBy({ selectedStatus: ACTIVE, selectedKamar: null, selectedKelas: null })
  }

  showMore(): void {
    this.patch({ visibleCount: this.state.visibleCount + PAGE })
  }
}

export const directoryProvider = notifierProvider((_watch, container) => new Directory(container))

const studentsProvider = provider(watch => watch(allStudentsProvider).value ?? [])

export const filteredStudentsProvider = provider(watch =>
  applyDirectoryFilters(watch(studentsProvider), watch(directoryProvider)),
)

/** What the filter menus offer. Counted once, not for each typed letter. */
export const directoryChoicesProvider = provider(watch => {
  const students = watch(studentsProvider)
  return {
    statuses: statusMenuEntries(students),
    kamar: choicesOf(students.map(({ kamar }) => kamar)),
    kelas: choicesOf(students.map(({ kelas }) => kelas)),
  }
})
