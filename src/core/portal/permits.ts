import { type JsonMap, textOr } from '@/core/json'

/** Judged by the whole record: a return that was noted counts whatever the status says. */
function isPermitBack({ status, actualReturnTime }: JsonMap): boolean {
  const isClosed = ['kembali', 'selesai'].includes(textOr(status, 'keluar').toLowerCase())
  return isClosed || (actualReturnTime ?? null) !== null
}

export const isPermitOut = (permit: JsonMap): boolean => !isPermitBack(permit)
