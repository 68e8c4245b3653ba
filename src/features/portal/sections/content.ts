import type { JsonMap } from '@/core/json'
import { type BagianPortal, portalSectionRecords } from '@/core/portal'
import {
  billEntry,
  billsSummary,
  mutationEntry,
  paymentEntries,
  savingsSummary,
  scholarshipEntry,
} from './money'
import { personalEntries, personalSummary } from './personal'
import {
  achievementEntry,
  dutyEntry,
  haidEntry,
  permitEntry,
  sicknessEntry,
  violationEntry,
  violationsSummary,
} from './records'
import type { PortalEntry, PortalRow } from './rows'

export interface PortalSectionContent {
  readonly summary?: readonly PortalRow[]
  readonly entries: readonly PortalEntry[]
  readonly note?: string
}

/** Activities have a page of their own. */
export type ListedSection = Exclude<BagianPortal, 'absensi'>

/** What one section of the portal tells. Whatever the school has left out or sent in another form reads as missing. */
export function buildPortalSectionContent(section: ListedSection, data: JsonMap): PortalSectionContent {
  const entries = (read: (record: JsonMap) => PortalEntry) =>
    (portalSectionRecords(section, data) ?? []).map(read)
  switch (section) {
    case 'pribadi':
      return { summary: personalSummary(data), entries: personalEntries(data) }
    case 'kesehatan':
      return { entries: entries(sicknessEntry) }
    case 'haid':
      return {
        entries: entries(haidEntry),
        note: 'Jika setelah 7 hari belum suci, segera lapor ke pengurus.',
      }
    case 'izinKeluar':
      return { entries: entries(permitEntry('Disetujui', 'Belum Kembali')) }
    case 'izinPulang':
      return { entries: entries(permitEntry('Aktif', 'Sedang di Rumah')) }
    case 'tugas':
      return { entries: entries(dutyEntry) }
    case 'prestasi':
      return { entries: entries(achievementEntry) }
    case 'tabungan':
      return { summary: savingsSummary(data), entries: entries(mutationEntry) }
    case 'tagihan':
      return { summary: billsSummary(data), entries: [...entries(billEntry), ...paymentEntries(data)] }
    case 'beasiswa':
      return { entries: entries(scholarshipEntry) }
    case 'pelanggaran':
      return { summary: violationsSummary(data), entries: entries(violationEntry) }
  }
}
