import { type JsonMap, textOr } from '@/core/json'
import { roundHalfAway } from '@/core/numbers'
import { type EvidenceRef, pelanggaranSummaryOf } from '@/core/portal'
import { formatDateShortId, formatDateTimeWib, readInstant } from '@/core/time'
import { type PortalEntry, type PortalRow, portalNumber, portalRow, rowIfKnown, withSemester } from './rows'

const HOUR_MS = 3_600_000

export const sicknessEntry = (record: JsonMap): PortalEntry => ({
  title: textOr(record.jenis_sakit, textOr(record.keluhan)),
  status: textOr(record.tingkat_keparahan, 'Ringan'),
  rows: [
    portalRow('Mulai', formatDateShortId(record.tanggal_mulai)),
    portalRow('Sampai', dateOr(record.tanggal_selesai, 'Masih Sakit')),
    portalRow('Tempat Rawat', record.tipe_rawat, 'Kamar'),
    portalRow('Catatan', record.catatan),
    portalRow('Petugas', record.petugas_input, 'Poskestren'),
  ],
})

export const haidEntry = ({ tanggal_mulai, tanggal_selesai }: JsonMap): PortalEntry => ({
  title: `${formatDateShortId(tanggal_mulai)} s/d ${formatDateShortId(tanggal_selesai)}`,
  rows: [portalRow('Lama', haidDurationText(tanggal_mulai, tanggal_selesai))],
})

/** The first and the last day both count. */
export function haidDurationText(from: unknown, until: unknown): string {
  const [start, end] = [readInstant(from), readInstant(until)]
  if (!start || !end) return '-'
  const hours = Math.trunc((end.getTime() - start.getTime()) / HOUR_MS)
  return `${Math.max(roundHalfAway(hours / 24) + 1, 1)} hari`
}

export const permitEntry =
  (usualStatus: string, stillAway: string) =>
  (record: JsonMap): PortalEntry => ({
    title: textOr(record.reason),
    status: textOr(record.status, usualStatus),
    rows: [
      portalRow('Berangkat', formatDateTimeWib(record.exit_time)),
      portalRow('Batas Kembali', formatDateTimeWib(record.estimated_return_time)),
      portalRow(
        'Aktual Kembali',
        record.actual_return_time && formatDateTimeWib(record.actual_return_time),
        stillAway,
      ),
    ],
  })

export const dutyEntry = (record: JsonMap): PortalEntry => ({
  title: textOr(record.jenis_tugas),
  rows: [
    portalRow('Lokasi', record.lokasi, 'Lingkungan Pondok'),
    portalRow('Berangkat', formatDateShortId(record.tanggal_berangkat)),
    portalRow('Kembali', formatDateShortId(record.tanggal_kembali)),
    portalRow('Penanggung Jawab', record.penanggung_jawab),
    portalRow('Catatan', record.catatan),
  ],
})

export const achievementEntry = (record: JsonMap): PortalEntry => ({
  title: textOr(record.nama_prestasi),
  status: textOr(record.tingkat, 'Internal'),
  evidence: evidenceOf(record, 'prestasi'),
  rows: [
    portalRow('Tanggal', formatDateShortId(record.tanggal_prestasi)),
    portalRow('Juara', record.kategori_juara, 'Juara'),
    portalRow('Penyelenggara', record.penyelenggara),
    ...rowIfKnown('Keterangan', record.deskripsi),
  ],
})

export function violationsSummary(data: JsonMap): PortalRow[] {
  const summary = pelanggaranSummaryOf(data)
  return [
    portalRow('Poin Aktif', portalNumber(summary.totalPoinAktif)),
    portalRow('Poin Dipulihkan', portalNumber(summary.totalPoinPemulihan)),
    portalRow('Total Kejadian', portalNumber(summary.totalKasus)),
    portalRow('Dalam Pembinaan', portalNumber(summary.belumSelesai)),
    portalRow('Selesai Dijalani', portalNumber(summary.sudahSelesai)),
  ]
}

export function violationEntry(record: JsonMap): PortalEntry {
  const isDone = textOr(record.sanction_status, '').toLowerCase() === 'sudah'
  const repeated = record.is_repeat === true ? ' (Pengulangan)' : ''
  const sanction = textOr(record.direct_consequence_snapshot, textOr(record.sanction_desc_snapshot, ''))
  return {
    title: textOr(record.rule_name_snapshot, 'Pelanggaran Tata Tertib'),
    status: isDone ? 'Selesai Dijalani' : 'Dalam Pembinaan',
    evidence: evidenceOf(record, 'violation'),
    rows: [
      portalRow('Tanggal', formatDateShortId(record.timestamp)),
      portalRow('Tingkat', textOr(record.kategori, 'Ringan').toUpperCase()),
      portalRow('Poin', `+${portalNumber(record.points_snapshot)}${repeated}`),
      ...rowIfKnown('Kode', record.rule_code_snapshot),
      portalRow('Periode', withSemester(textOr(record.academic_year), record.semester)),
      portalRow('Dicatat oleh', record.pencatat_nama, 'Pengurus/Asatidz'),
      ...rowIfKnown("Sanksi Ta'zir", sanction),
      ...rowIfKnown('Diselesaikan', dateOr(record.sanction_completed_at, '')),
      ...rowIfKnown('Bimbingan', record.coaching_desc_snapshot),
    ],
  }
}

const dateOr = (value: unknown, fallback: string) => (textOr(value, '') ? formatDateShortId(value) : fallback)

const evidenceOf = ({ has_bukti_foto, id }: JsonMap, type: EvidenceRef['type']): EvidenceRef | undefined =>
  has_bukti_foto === true ? { type, id: String(id ?? '') } : undefined
