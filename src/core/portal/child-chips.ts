import { asJsonMap, type JsonMap, textOr } from '@/core/json'
import type { SantriProfileBundle } from './bundle'
import { isPermitOut } from './permits'
import { izinListOf, kesehatanListOf, tugasListOf } from './records'

export interface ChildChip {
  readonly kind: 'present' | 'pending'
  readonly label: string
}

/** What the home screen tells a guardian at a glance. Nothing is said while nothing is known. */
export function childChipsOf(bundle: SantriProfileBundle | null, now = new Date()): ChildChip[] {
  if (!bundle?.hasData) return []
  const kpi = asJsonMap(bundle.data.kpi)
  const permits = [...izinListOf(bundle, false), ...izinListOf(bundle, true)]
  const isPending = ({ status }: JsonMap) => textOr(status, '').toLowerCase() === 'pending'
  const isAway =
    // Who still waits for a permit has not left.
    permits.some(permit => isPermitOut(permit) && !isPending(permit)) ||
    [...kesehatanListOf(bundle, now), ...tugasListOf(bundle, now)].some(row => row.status_aktif) ||
    [kpi.sedangKeluar, kpi.sedangPulang, kpi.sedangSakit].includes(true)
  const pending = permits.filter(isPending).length
  const chips: ChildChip[] = [{ kind: 'pending', label: `${pending} Izin Pending` }]
  return isAway ? chips : [{ kind: 'present', label: 'Anak Hadir' }, ...chips]
}
