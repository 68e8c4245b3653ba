import { localDatabaseProvider, WatchedRecords } from '@/core/database'
import { type Container, Notifier, notifierProvider, provider } from '@/core/state'
import { type EnrollmentFilter, faceSlotCount, filterFaceIdList, loadFaceIdStudents } from './students'

export const PAGE = 25

interface FaceIdListState {
  readonly search: string
  readonly filter: EnrollmentFilter
  readonly visibleCount: number
}

const atOpening: FaceIdListState = { search: '', filter: 'all', visibleCount: PAGE }

/** The search and the filter of the list. They start afresh at each opening. */
export class FaceIdList extends Notifier<FaceIdListState> {
  constructor(container: Container) {
    super(container, atOpening)
  }

  protected override start(): void {
    this.state = atOpening
  }

  refilter(change: Partial<Pick<FaceIdListState, 'search' | 'filter'>>): void {
    this.patch({ ...change, visibleCount: PAGE })
  }

  showMore(): void {
    this.patch({ visibleCount: this.state.visibleCount + PAGE })
  }
}

export const faceIdListProvider = notifierProvider((_watch, container) => new FaceIdList(container))

export const faceIdStudentsProvider = notifierProvider((watch, container) => {
  const db = watch(localDatabaseProvider)
  return new WatchedRecords(container, () => loadFaceIdStudents(db))
})

const studentsProvider = provider(watch => watch(faceIdStudentsProvider).value ?? [])

export const filteredFaceIdStudentsProvider = provider(watch => {
  const { search, filter } = watch(faceIdListProvider)
  return filterFaceIdList(watch(studentsProvider), search, filter)
})

/** How many students have none, one, two or three photos. Counted once, not for each typed letter. */
export const slotCountsProvider = provider(watch => {
  const counts = [0, 0, 0, 0] as [number, number, number, number]
  for (const student of watch(studentsProvider)) counts[faceSlotCount(student)] += 1
  return { counts, total: watch(studentsProvider).length }
})
