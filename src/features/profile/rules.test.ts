import { expect, test } from 'vitest'
import { defaultDataSaverSettings } from '@/core/data-saver'
import { passwordProblem } from './account/password-rules'
import { modeOf, presets } from './data-saver/rules'
import { scoreLabel, toneOf } from './guard/rules'
import { formatLastSyncTime, formatUsageDuration } from './rules'

test.each([
  [59, '0 menit'],
  [3600, '1 jam'],
  [3660, '1 jam 1 menit'],
  [5400, '1 jam 30 menit'],
])('%d seconds are %s', (seconds, text) => {
  expect(formatUsageDuration(seconds)).toBe(text)
})

test('the last sync is told by the school’s clock', () => {
  expect(formatLastSyncTime(new Date('2025-03-04T17:04:00Z'))).toBe('5/3 00:04')
})

test.each([
  [89.6, 'Baik', 'fair'],
  [90, 'Sangat Baik', 'good'],
  [75, 'Cukup', 'fair'],
  [74.9, 'Cukup', 'poor'],
])('a score of %d is "%s" and %s', (score, label, tone) => {
  expect([scoreLabel(score), toneOf(score)]).toEqual([label, tone])
})

test.each([
  ['   ', '   ', '   ', 'Semua field wajib diisi.'],
  ['lama', 'baru1', '', 'Semua field wajib diisi.'],
  ['lama', ' baru123 ', ' baru123 ', 'Password baru minimal 8 karakter.'],
  ['lama', 'baru1234', 'baru1235', 'Konfirmasi password baru tidak cocok.'],
  ['lama', 'baru1234', 'baru1234 ', null],
])('passwords "%s", "%s", "%s": %s', (current, next, repeated, problem) => {
  expect(passwordProblem({ current, next, repeated })).toBe(problem)
})

test.each([
  [presets.accurate, 'Prioritas InsightFace 512-d (Standar Akurat)'],
  [presets.thriftiest, 'Ultra Hemat (0 KB saat Scan)'],
  [{ ...presets.thriftiest, masterSyncMinutes: 15 }, 'Ultra Hemat (0 KB saat Scan)'],
  [{ ...presets.thriftiest, loadAvatarsOnScan: true }, 'Hemat Seimbang (Offline-First + Fallback)'],
  [{ ...defaultDataSaverSettings, offlineFirstFace: true }, 'Hemat Seimbang (Offline-First + Fallback)'],
])('data saver mode %#', (settings, title) => {
  expect(modeOf(settings).title).toBe(title)
})
