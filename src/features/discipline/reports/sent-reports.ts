import { asJsonMap, isJsonMap, type JsonMap, valueIn } from '@/core/json'
import { formatWib, readInstant } from '@/core/time'

/** One message to one recipient, and how far the school has got with it. */
export interface LaporPengurusHistoryEntry {
  readonly receiverName: string
  readonly jabatan: string
  readonly kategori: string
  readonly message: string
  readonly status: string
  readonly errorReason: string | null
  readonly sentAt: Date | null
}

/** Throws if an entry cannot be read, because an incomplete history would be taken for the whole. */
export function readReportHistory(answer: unknown): LaporPengurusHistoryEntry[] {
  const { data } = asJsonMap(answer)
  if (!Array.isArray(data)) return []
  if (!data.every(isJsonMap)) throw new TypeError('Unreadable history')
  return data.map(readEntry)
}

function readEntry(entry: JsonMap): LaporPengurusHistoryEntry {
  const reason = valueIn(entry, 'error_reason')
  return {
    receiverName: String(entry.receiver_name ?? 'Pengurus'),
    jabatan: String(entry.jabatan ?? ''),
    kategori: String(entry.kategori ?? ''),
    message: String(valueIn(entry, 'pesan_asli', 'message') ?? ''),
    status: String(entry.status ?? 'PENDING').toUpperCase(),
    errorReason: reason === null ? null : String(reason),
    sentAt: readInstant(valueIn(entry, 'sent_at', 'created_at')),
  }
}

const deliveries: Readonly<Record<string, readonly [label: string, colour: string]>> = {
  SUCCESS: ['Terkirim', '#2E7D32'],
  PROCESSING: ['Diproses', '#1565C0'],
  RETRY: ['Coba Ulang', '#B45309'],
  FAILED: ['Gagal', '#C62828'],
}

/** The state of a delivery. One that the application does not know counts as waiting. */
export function deliveryOf(status: string): { label: string; color: string } {
  const [label, color] = (Object.hasOwn(deliveries, status) && deliveries[status]) || ['Antrian', '#616161']
  return { label, color }
}

export const formatReportTime = (sentAt: Date | null): string =>
  sentAt ? `${formatWib(sentAt, 'dd MMM yyyy, HH:mm')} WIB` : '-'
