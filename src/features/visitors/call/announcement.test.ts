import { expect, test } from 'vitest'
import { announcementPreview, calledTodayNote, formatCallTime } from './announcement'

test.each([
  [' B-3 ', ' Sleman ', 'domisili kamar B-3, alamat Sleman'],
  ['KOSONG', '-', 'alamat belum tercatat'],
  ['Belum Tercatat', ' ', 'alamat belum tercatat'],
  ['-', null, 'alamat belum tercatat'],
  [null, 'Bantul', 'alamat Bantul'],
])('room %j and address %j are announced as "%s"', (namaKamar, alamat, text) => {
  const sentence = `Panggilan kepada Ani, ${text} anda di tunggu tamunya.`
  expect(announcementPreview({ namaLengkap: 'Ani', namaKamar, alamat })).toBe(
    `"${sentence} sekali lagi ${sentence}"`,
  )
})

test('the earlier call is told with what is known of it', () => {
  const calledTime = '2026-03-01T02:05:00Z'
  expect([calledTime, '', 'pagi', null].map(formatCallTime)).toEqual(['09:05', '', '', ''])
  const note = (calledTime: string | null, calledByName: string | null) =>
    calledTodayNote({ latestLogToday: { id: '1', calledTime, calledByName } }).split('. ')[0]
  expect(note(calledTime, 'Slamet')).toBe(
    'Santri ini sudah pernah dipanggil hari ini pukul 09:05 oleh Slamet',
  )
  expect(note(null, null)).toBe('Santri ini sudah pernah dipanggil hari ini')
})
