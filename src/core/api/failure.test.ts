import { expect, test } from 'vitest'
import { mapApiError, RequestFailure } from './failure'

const bytes = (text: string) => new TextEncoder().encode(text)

test.each<[status: number, body: unknown, message: string]>([
  [422, { message: ['Nama wajib diisi.', 'Umur wajib diisi.'] }, 'Nama wajib diisi.'],
  [400, { message: ' ', error: 'Bad Request' }, 'Bad Request'],
  [400, null, 'Permintaan ditolak oleh server.'],
  [401, '', 'Sesi Anda telah berakhir atau kredensial salah.'],
  [403, {}, 'Anda tidak memiliki akses ke fitur ini.'],
  [429, { message: 'Too many' }, 'Terlalu banyak percobaan. Silakan tunggu beberapa menit.'],
  [500, [], 'Terjadi kesalahan pada server. Coba lagi nanti.'],
  [502, '<html><body>Bad gateway', 'Server Error (502).'],
  [404, bytes('{"message":"Foto tidak ada."}'), 'Foto tidak ada.'],
  [404, bytes('{"error":"x"}'), 'Permintaan ditolak oleh server.'],
  [404, Uint8Array.of(0xff, 0xfe), 'Permintaan ditolak oleh server.'],
])('%i with %j', (status, body, message) => {
  expect(mapApiError(new RequestFailure('status', status, body))).toMatchObject({
    message,
    statusCode: status,
  })
})
