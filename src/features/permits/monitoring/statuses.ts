import type { RecordStatus } from '@/ui/monitoring'
import { isOverdue, type Permit } from './permit'

type StatusOf = (permit: Permit, now: Date) => RecordStatus

/** What the badges of one kind of permit say: for staff, for the family, and in the sheet with all details. */
export interface PermitStatuses {
  readonly staff: StatusOf
  readonly child: StatusOf
  readonly sheet: StatusOf
}

const back = { label: 'Kembali', tone: 'good' } as const
const cameBack = { label: 'Sudah Kembali', tone: 'good' } as const
export const late = { label: 'Terlambat', tone: 'bad' } as const

export const exitStatuses: PermitStatuses = {
  staff: ({ isMarkedOut }) => (isMarkedOut ? { label: 'Di Luar', tone: 'notice' } : back),
  child: ({ isOut }) => (isOut ? { label: 'Di Luar', tone: 'notice' } : back),
  sheet: ({ isOut }) => (isOut ? { label: 'Sedang di Luar', tone: 'bad' } : cameBack),
}

export const homeStatuses: PermitStatuses = {
  staff(permit, now) {
    if (isOverdue(permit, permit.isMarkedOut, now)) return late
    return permit.isMarkedOut ? { label: 'Sedang Pulang', tone: 'bad' } : cameBack
  },
  child: ({ isOut }) => (isOut ? { label: 'Keluar', tone: 'bad' } : back),
  sheet(permit, now) {
    if (isOverdue(permit, permit.isOut, now)) return late
    return permit.isOut ? { label: 'Sedang Pulang (Keluar)', tone: 'notice' } : cameBack
  },
}
