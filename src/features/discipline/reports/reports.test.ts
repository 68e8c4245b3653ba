import { expect, test } from 'vitest'
import {
  ALL_CATEGORIES,
  categoriesOf,
  initialsOf,
  readPermissions,
  readRecipients,
  visibleRecipients,
  withAvailable,
} from './recipients'
import { deliveryOf, formatReportTime, readReportHistory } from './sent-reports'

const hasan = { id: 7, name: 'Hasan Basri', jabatan: 'Ketua', kategori: ' Harian ', has_phone: true }

test('recipients come as a bare list or with the rights of the sender', () => {
  const [read] = readRecipients([hasan, { name: 'Tanpa id' }, 'x'])
  expect(read).toEqual({
    id: '7',
    name: 'Hasan Basri',
    jabatan: 'Ketua',
    kategori: ' Harian ',
    hasPhone: true,
  })
  expect(readRecipients({ data: [{ id: 'a', has_phone: 1 }] })).toEqual([
    { id: 'a', name: 'Pengurus', jabatan: 'Pengurus', kategori: 'Umum', hasPhone: false },
  ])
  expect(readRecipients({ data: 'x' })).toEqual([])
  expect(readPermissions([hasan])).toEqual({})
  expect(readPermissions({ canCreate: 'false', isRestrictedCategory: true, targetCategory: null })).toEqual({
    isRestrictedCategory: true,
  })
})

test('a category and a search narrow the list', () => {
  const list = readRecipients([hasan, { id: 'b', name: 'Lilis', kategori: 'Kesehatan' }])
  const found = (search: string, category = ALL_CATEGORIES) =>
    visibleRecipients(list, { search, category }).map(({ id }) => id)
  expect(categoriesOf(list)).toEqual(['Semua', 'Harian', 'Kesehatan'])
  expect(found('', 'Harian')).toEqual(['7'])
  expect(found(' SEHAT ')).toEqual(['b'])
  expect(found('lilis', 'Harian')).toEqual([])
})

test('all who can be reached are added, up to twenty', () => {
  const list = readRecipients(
    Array.from({ length: 30 }, (_, index) => ({ id: index, has_phone: index % 2 === 0 })),
  )
  const chosen = Array.from({ length: 18 }, (_, index) => `lain-${index}`)
  expect(withAvailable(['4'], list)).toHaveLength(15)
  expect(withAvailable(chosen, list)).toEqual([...chosen, '0', '2'])
})

test.each([
  ['  hasan  basri  ali ', 'HB'],
  ['Lilis', 'L'],
  [' ', 'P'],
])('the initials of "%s" are %s', (name, initials) => {
  expect(initialsOf(name)).toBe(initials)
})

test('a sent message tells how far it got, and when', () => {
  const [first, second] = readReportHistory({
    data: [
      { status: 'success', sent_at: null, created_at: '2026-03-03T02:05:00Z', message: 'Air mati' },
      { pesan_asli: 'Listrik mati', message: 'Dari Hasan: Listrik mati', sent_at: 'kemarin' },
    ],
  })
  expect(first).toMatchObject({ receiverName: 'Pengurus', message: 'Air mati' })
  expect(deliveryOf(first?.status ?? '').label).toBe('Terkirim')
  expect(formatReportTime(first?.sentAt ?? null)).toBe('03 Mar 2026, 09:05 WIB')
  expect(second?.message).toBe('Listrik mati')
  expect(deliveryOf(second?.status ?? '').label).toBe('Antrian')
  expect(formatReportTime(second?.sentAt ?? null)).toBe('-')
  expect(readReportHistory([{}])).toEqual([])
  expect(() => readReportHistory({ data: [{}, 'x'] })).toThrow()
})
