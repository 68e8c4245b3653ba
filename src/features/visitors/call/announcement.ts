import { formatWib, readInstant } from '@/core/time'
import type { WaliScanSantri } from '../records'

type Called = Pick<WaliScanSantri, 'namaLengkap' | 'namaKamar' | 'alamat'>

const noRoom = ['', '-', 'kosong', 'belum tercatat']

/** What the loudspeaker will say, for the officer to read. The school makes the speech itself. */
export function announcementPreview({ namaLengkap, namaKamar, alamat }: Called): string {
  const room = namaKamar?.trim() ?? ''
  const address = alamat?.trim() ?? ''
  const roomPart = noRoom.includes(room.toLowerCase()) ? '' : `domisili kamar ${room}, `
  const addressPart = address === '' || address === '-' ? 'belum tercatat' : address
  const sentence = `Panggilan kepada ${namaLengkap}, ${roomPart}alamat ${addressPart} anda di tunggu tamunya.`
  return `"${sentence} sekali lagi ${sentence}"`
}

/** "09:05", or nothing. */
export function formatCallTime(text: string | null | undefined): string {
  const time = readInstant(text)
  return time ? formatWib(time, 'HH:mm') : ''
}

/** Tells of the earlier call of today, so that nobody records a second visit. */
export function calledTodayNote({ latestLogToday: log }: Pick<WaliScanSantri, 'latestLogToday'>): string {
  const time = formatCallTime(log?.calledTime)
  const when = time && ` pukul ${time}`
  const who = log?.calledByName ? ` oleh ${log.calledByName}` : ''
  return `Santri ini sudah pernah dipanggil hari ini${when}${who}. Tekan tombol "Panggil Ulang Suara" agar data kunjungan tidak double.`
}
