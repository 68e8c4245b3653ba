import type { StatusTagihan } from './bills'

/** How each status is shown, in the order of the summary. */
export const billStatuses: Readonly<Record<StatusTagihan, { label: string; color: string }>> = {
  BELUM_LUNAS: { label: 'Belum Lunas', color: '#DC2626' },
  CICILAN: { label: 'Cicilan', color: '#D97706' },
  LUNAS: { label: 'Lunas', color: '#059669' },
}
