import { useArrival } from '@/ui/lists'
import { useWatch } from '@/ui/state'
import type { IzinKeluarGate } from './gate'
import type { GatePermits } from './records'

/** The modules of the download that hold permits. */
export const downloaded = ['exitPermits']

/** Null while it is not known how many students are out. */
export function useKnownPermits(gate: IzinKeluarGate): GatePermits | null {
  const { value } = useWatch(gate.permits.stateAtom)
  const hasArrived = useArrival(downloaded) === 'arrived'
  return value && (hasArrived || value.exitTimes.length > 0) ? value : null
}
