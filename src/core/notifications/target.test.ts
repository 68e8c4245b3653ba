import { expect, test } from 'vitest'
import { inboxTargetOf, tappedTargetOf } from './target'

const swaps = '/izin?tab=1'
const leaves = '/izin?tab=0'
const permits = '/riwayat_izin_keluar'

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
])('in the inbox: %s', (_, message, expected) => {
  expect(inboxTargetOf({ title: '', body: '', data: null, ...message })).toBe(expected)
})

test.each([
  ['a route wins over all else', { route: '/gaji', swapRequestId: '1' }, '/gaji'],
  ['a route to another host is none', { route: '//host/x', type: 'izin' }, permits],
  ['a swap wins over its duty', { type: 'SCHEDULE', swapRequestId: '1', scheduleId: '7' }, swaps],
  ['a changed duty', { type: 'SCHEDULE', swapRequestId: null, scheduleId: '7' }, leaves],
  ['an answered leave', { leaveRequestId: '3' }, leaves],
  ['an event by its type', { type: 'patroli' }, '/scan'],
  ['an exit permit in any letters', { type: 'exit_Permit' }, permits],
  ['a schedule without a duty', { type: 'SCHEDULE' }, null],
  ['a type that is none', { type: 'constructor' }, null],
  ['nothing', {}, null],
])('from the status bar: %s', (_, payload, expected) => {
  expect(tappedTargetOf(payload, false)).toBe(expected)
})

test.each([
  [{ type: 'absensi' }, '/portal-santri?bagian=absensi'],
  [{ type: 'transaksi' }, '/portal-santri?bagian=tabungan'],
  [{ type: 'transaksi', route: '/pembayaran' }, '/pembayaran'],
  [{ type: 'udzur' }, '/riwayat_sakit'],
])('%j leads a family to %s', (payload, expected) => {
  expect(tappedTargetOf(payload, true)).toBe(expected)
})
