/*
 * Turns six kinds of student records into the same card shape, with one function for each kind.
 * Each picks a title, a coloured chip and lines of text, and falls back to a fixed text or leaves
 * a part out where a value is missing. Moments pass through cardDate, which settles the month
 * names and the "-" for no date.
 */
import type {
  AbsensiModel,
  IzinKeluarModel,
  PelanggaranModel,
  PenerimaBeasiswaModel,
  PrestasiModel,
  RiwayatJabatanModel,
} from '@/core/database'
import { formatRupiahSymbol } from '@/core/numbers'
import { formatWib, readInstant } from '@/core/time'

const colours = { green: '#2E7D32', amber: '#B45309', red: '#BA1A1A', grey: '#5F6B66' }

/** What one record tells, ready to be shown. */
export interface HistoryCard {
  readonly title: string
  readonly subtitle?: string
  readonly chip: { readonly label: string; readonly color: string }
  /** Pairs stand at the two ends of their line; either may have a caption above it. */
  readonly lines: readonly (readonly [string, string?])[]
  readonly note?: string
}

/**
 * Only these four are replaced; other months stay as formatWib wrote them.
 */
const english: Readonly<Record<string, string>> = { Mei: 'May', Agu: 'Aug', Okt: 'Oct', Des: 'Dec' }

/** These cards have always named months in English: "05 Mar 2026". */
function cardDate(moment: Date | null, pattern = 'dd MMM yyyy'): string {
  // "05 Mei 2026" becomes "05 May 2026".
  return moment
    ? formatWib(moment, pattern).replace(/Mei|Agu|Okt|Des/, month => english[month] ?? month)
    : '-'
}

const WITH_TIME = 'dd MMM yyyy, HH:mm'

/**
 * A status other than "hadir", in whatever letter case, is amber.
 */
export const absensiCard = ({ namaKegiatan, waktuScan, status }: AbsensiModel): HistoryCard => ({
  title: namaKegiatan,
  subtitle: cardDate(waktuScan, WITH_TIME),
  chip: { label: status, color: status.toLowerCase() === 'hadir' ? colours.green : colours.amber },
  lines: [],
})

/**
 * The chip follows the status, but the text after "Kembali" follows the return time, so a record
 * without that time reads "Belum Kembali" whatever its status.
 */
export const izinCard = ({ reason, status, exitTime, actualReturnTime }: IzinKeluarModel): HistoryCard => ({
  title: reason,
  chip: {
    label: status.toUpperCase(),
    color: status.toLowerCase() === 'kembali' ? colours.green : colours.red,
  },
  lines: [
    [
      `Keluar: ${cardDate(exitTime)}`,
      `Kembali: ${actualReturnTime ? cardDate(actualReturnTime, WITH_TIME) : 'Belum Kembali'}`,
    ],
  ],
})

/**
 * 10 points read "-10 Poin". The sanction status is compared as it stands, and anything but
 * "sudah" reads "Belum Sanksi".
 */
export const pelanggaranCard = (record: PelanggaranModel): HistoryCard => ({
  title: record.ruleName,
  chip: { label: `-${record.points} Poin`, color: colours.red },
  lines: [
    [`Sanksi: ${record.sanctionDesc ?? '-'}`],
    [cardDate(record.timestamp), record.sanctionStatus === 'sudah' ? 'Sanksi Selesai' : 'Belum Sanksi'],
  ],
})

export function prestasiCard(record: PrestasiModel): HistoryCard {
  // A value that yields no date is shown as it was stored, and a missing one as empty text. The
  // organiser gets a line of its own only when there is one.
  const date = readInstant(record.tanggalPrestasi)
  return {
    title: record.namaPrestasi,
    chip: { label: record.kategoriJuara, color: colours.green },
    lines: [
      [
        `${record.jenisPrestasi} • ${record.tingkat}`,
        date ? cardDate(date) : String(record.tanggalPrestasi ?? ''),
      ],
      ...(record.penyelenggara ? [[`Penyelenggara: ${record.penyelenggara}`] as const] : []),
    ],
  }
}

export const jabatanCard = ({ jabatan, periode, keterangan }: RiwayatJabatanModel): HistoryCard => ({
  title: jabatan,
  chip: { label: `Periode ${periode}`, color: colours.green },
  lines: keterangan ? [[keterangan]] : [],
})

/**
 * The type decides how the number reads: 50 with "persen" gives "50% Potongan SPP", and with
 * another type it is formatted as an amount in rupiah. The line break in each text parts the
 * caption from its value. An empty remark becomes undefined, so the card has no note.
 */
export function beasiswaCard(record: PenerimaBeasiswaModel): HistoryCard {
  const { nominalPotongan, tipePotongan, status } = record
  const discount =
    tipePotongan.toLowerCase() === 'persen'
      ? `${nominalPotongan}% Potongan SPP`
      : formatRupiahSymbol(nominalPotongan)
  return {
    title: record.namaBeasiswa,
    subtitle: `Sumber: ${record.penyelenggara}`,
    chip: {
      label: status.toUpperCase(),
      color: status.toLowerCase() === 'aktif' ? colours.green : colours.grey,
    },
    lines: [[`SKEMA POTONGAN\n${discount}`, `PERIODE\n${record.tahunAjaran} (${record.semester})`]],
    note: record.keterangan || undefined,
  }
}
