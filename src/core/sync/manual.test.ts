import { expect, test } from 'vitest'
import { ApiException } from '@/core/api/contract'
import { LocalDatabaseError } from '@/core/database'
import { pendingModulesText, syncErrorText } from './manual'

const unreachable = 'Tidak dapat terhubung ke server. Pastikan perangkat terhubung ke internet.'

test.each([
  [new ApiException('Gagal'), unreachable],
  [new ApiException('Connection reset', 502), unreachable],
  [new ApiException('Layanan sedang tidak tersedia.', 503), 'Layanan sedang tidak tersedia.'],
  [
    new LocalDatabaseError('full'),
    'Penyimpanan perangkat penuh. Hapus foto, video, atau aplikasi yang tidak dipakai, lalu coba lagi.',
  ],
  [new Error('?'), 'Koneksi gagal atau server tidak merespon.'],
])('%s', (error, expected) => {
  expect(syncErrorText(error)).toBe(expected)
})

test('missing modules are named once, unknown ones by their key', () => {
  expect(pendingModulesText([])).toBeNull()
  expect(pendingModulesText(['schedules', 'tagihan', 'schedules'])).toBe(
    'Data utama aktif · Modul tertunda: Jadwal, tagihan',
  )
})
