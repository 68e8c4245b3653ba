import { expect, test } from 'vitest'
import { inboxTargetOf } from './inbox-target'

const swaps = { how: 'go', location: '/izin?tab=1' }
const leaves = { how: 'go', location: '/izin?tab=0' }
const permits = { how: 'push', location: '/riwayat_izin_keluar' }

test.each([
  ['a route wins over the type', { type: 'EXIT_PERMIT', data: '{"route":"/buku-tamu"}' }, '/buku-tamu'],
  ['a route to another host is none', { type: 'EXIT_PERMIT', data: '{"route":"//host/x"}' }, permits],
  ['an unreadable payload leaves the type', { type: 'exit_permit', data: '{' }, permits],
  ['a swap by its id', { type: 'SCHEDULE', data: '{"swapRequestId":null}' }, swaps],
  ['a swap by its title', { type: 'SCHEDULE', title: 'Permintaan TUKAR SHIFT izin' }, swaps],
  ['a swap by its body', { type: 'SCHEDULE', body: 'Pertukaran shift disetujui' }, swaps],
  ['a replacement', { type: 'SCHEDULE', body: 'Anda menjadi piket pengganti.' }, leaves],
  ['a changed duty', { type: 'SCHEDULE', data: '{"scheduleId":"7"}' }, leaves],
  ['an answered leave', { type: 'LEAVE_STATUS' }, leaves],
  ['its type counts as written', { type: 'leave_status' }, null],
  ['a new schedule wants to be read', { type: 'SCHEDULE', title: 'Jadwal baru' }, null],
  ['so does what only sounds like a leave', { type: 'INFO', title: 'Izin dan tukar shift' }, null],
])('%s', (_, message, expected) => {
  const target = inboxTargetOf({ title: '', body: '', data: null, ...message })
  expect(target).toEqual(typeof expected === 'string' ? { how: 'push', location: expected } : expected)
})
