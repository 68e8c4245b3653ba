import { type Atom, atom } from 'jotai/vanilla'
import type { CardSource } from '@/core/cards'
import type { AbsensiModel, KegiatanAbsensiModel } from '@/core/database'
import { type LastResult, noResult } from './results'

export type RfidMode = CardSource | 'face'

export interface DeskState extends LastResult {
  /** Only a "ready" desk takes a card; one that arrives while another is "processing" is dropped. */
  readonly stage: 'loading' | 'failed' | 'noKegiatan' | 'ready' | 'processing'
  readonly inputMode: RfidMode
  readonly selectedKegiatan: KegiatanAbsensiModel | null
  /** Of all activities, the newest first. */
  readonly todayRecords: readonly AbsensiModel[]
  /** Who has attended the selected activity. */
  readonly attendedSantriIds: ReadonlySet<string>
  /** Records that the school does not have yet. */
  readonly waitingCount: number
}

export const closedDesk: DeskState = {
  stage: 'loading',
  inputMode: 'nfc',
  selectedKegiatan: null,
  todayRecords: [],
  attendedSantriIds: new Set(),
  waitingCount: 0,
  ...noResult,
}

export const isProcessingCard = (state: DeskState) => state.stage === 'processing'

/** The state as shown under a result. It stays as it is while covered: redrawing it would delay the next card. */
export function underResult(desk: Atom<DeskState>): Atom<DeskState> {
  let shown = closedDesk
  return atom(get => {
    const state = get(desk)
    if (!state.scanResult) shown = state
    return shown
  })
}
