import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { createLocalDatabase, SantriModel } from '@/core/database'
import { faceSlotCount, filterFaceIdList, loadFaceIdStudents } from './students'

const santri = (nama: string, values: Partial<SantriModel> = {}) =>
  SantriModel.create({
    serverId: nama,
    noInduk: nama,
    nama,
    kelas: '7A',
    kamar: 'B1',
    status: 'aktif',
    ...values,
  })

test.each([
  [0, {}],
  [0, { fotoUrl: ' - ' }],
  [1, { fotoUrl: '/uploads/a.jpg' }],
  [1, { faceEmbedding: '[0.1]' }],
  [0, { faceEmbedding: '[]' }],
  [2, { faceSampleCount: 2, fotoUrl: '-' }],
  [3, { faceSampleCount: 5 }],
])('%i slots are filled with %j', (count, values) => {
  expect(faceSlotCount(santri('Ahmad', values))).toBe(count)
})

test('the search looks at name, number, class and room, beside the chosen number of photos', () => {
  const students = [santri('Ahmad', { faceSampleCount: 2 }), santri('Budi', { kelas: '8B', noInduk: '77' })]
  const found = (...how: [string, Parameters<typeof filterFaceIdList>[2]]) =>
    filterFaceIdList(students, ...how).map(({ nama }) => nama)
  expect(found(' 7a ', 'all')).toEqual(['Ahmad'])
  expect(found('77', 'all')).toEqual(['Budi'])
  expect(found('b1', 'all')).toEqual(['Ahmad', 'Budi'])
  expect(found('b1', 'zeroPhoto')).toEqual(['Budi'])
  expect(found('', 'threePhoto')).toEqual([])
})

test('the list holds active students by name, and counts photos that wait for the school', async () => {
  const db = createLocalDatabase('face-id-list')
  await db.open()
  await db.santriCollection.putAll([
    santri('zaki', { status: 'Aktif ', faceSampleCount: 1 }),
    santri('Budi', { faceEmbedding: '[0.1,0.2]', faceModelVersion: 'mobilefacenet-192d' }),
    santri('ahmad', { status: 'active' }),
    santri('Pergi', { status: 'nonaktif' }),
  ])
  await db.pendingFaceSamples.put('zaki', { slot1: ' ', slot2: 'data:a', slot3: 'data:b' })
  const students = await loadFaceIdStudents(db)
  expect(students.map(each => [each.nama, faceSlotCount(each)])).toEqual([
    ['ahmad', 0],
    ['Budi', 1],
    ['zaki', 2],
  ])
  db.close()
})
