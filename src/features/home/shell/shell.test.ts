import { expect, test } from 'vitest'
import { parseUser } from '@/core/session/user'
import { statusColour, syncNewsOf } from './sync-news'
import { selectedTab, tabsFor } from './tabs'

const tabsOf = (role: string) => tabsFor(parseUser({ id: 'u', role }))

test.each([
  ['guru', '/', 'Home'],
  ['guru', '/activity', 'Aktifitas'],
  ['guru', '/profile', 'Profil'],
  ['guru', '/absensi', 'Home'],
  ['kasir', '/kasir', 'Home'],
  ['kasir', '/activity', 'Home'],
  ['wali_santri', '/profile', 'Profil'],
])('%s at %s stands on the tab "%s"', (role, path, label) => {
  expect(selectedTab(tabsOf(role), path).label).toBe(label)
})

test.each([
  ['satpam', ['Aktifitas', 'Home', 'Profil']],
  [' Kasir ', ['Home', 'Profil']],
  ['santri', ['Home', 'Profil']],
  ['wali_siswa', ['Home', 'Profil']],
])('the tabs of %s', (role, labels) => {
  expect(tabsOf(role).map(tab => tab.label)).toEqual(labels)
})

const quiet = {
  isSyncing: false,
  syncProgress: 45,
  syncError: null,
  syncStatusMessage: null,
  pendingCount: 0,
  lastSyncAt: null,
}
const lastSyncAt = new Date('2026-03-03T00:05:00Z')

test.each([
  ['offline, even while a sync runs', false, { isSyncing: true }, 'error'],
  ['a running sync', true, { isSyncing: true, syncError: 'x' }, 'brand'],
  ['a failed sync', true, { syncError: 'x', lastSyncAt }, 'error'],
  ['an earlier sync', true, { lastSyncAt }, 'brand'],
  ['nothing known', true, {}, null],
])('the strip is coloured by %s', (_what, isOnline, state, colour) => {
  expect(statusColour(isOnline, { ...quiet, ...state })).toBe(colour)
})

const morning = new Date('2026-03-03T09:00:00+07:00')

test('the time of a synchronisation on another day includes the date', () => {
  const { text } = syncNewsOf({ ...quiet, lastSyncAt: new Date('2026-03-02T16:59:00Z') }, morning) ?? {}
  expect(text).toBe('Data sinkron · Terakhir 2 Mar 2026 pukul 23:59 WIB')
})

test('only the most urgent news is shown', () => {
  let state: Parameters<typeof syncNewsOf>[0] = quiet
  const said = [syncNewsOf(state, morning)]
  const more = [
    { lastSyncAt },
    { syncStatusMessage: 'Modul tertunda: Shift' },
    { pendingCount: 1200 },
    { syncError: 'Koneksi gagal' },
    { isSyncing: true },
  ]
  for (const change of more) {
    state = { ...state, ...change }
    said.push(syncNewsOf(state, morning))
  }
  expect(said).toEqual([
    null,
    { kind: 'done', text: 'Data sinkron · Terakhir pukul 07:05 WIB' },
    { kind: 'incomplete', text: 'Modul tertunda: Shift', action: 'Coba Lagi' },
    { kind: 'waiting', text: '1200 data offline belum tersinkron', action: 'Sync Sekarang' },
    { kind: 'failed', text: 'Koneksi gagal', action: 'Coba Lagi' },
    { kind: 'running', text: 'Menyinkronkan data (45%)...' },
  ])
})
