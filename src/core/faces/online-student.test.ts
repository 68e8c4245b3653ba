import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { createLocalDatabase, localDatabaseProvider, SantriModel } from '@/core/database'
import { createContainer } from '@/core/state'
import { santriFromCandidate } from './online-student'

test('a student whom this device does not know takes his number from the record that still holds it', async () => {
  const db = createLocalDatabase('online-student')
  await db.open()
  const container = createContainer(localDatabaseProvider.overrideWith(() => db))
  const former = { serverId: 'former', nama: 'Pergi', kelas: '', kamar: '', status: 'keluar' }
  await db.santriCollection.put(SantriModel.create({ ...former, noInduk: '7', faceEmbedding: '[1]' }))
  const told = { id: 9, nis: '7', namaLengkap: 'Citra' }
  expect(await santriFromCandidate(container, told)).toMatchObject({ serverId: '9', noInduk: '7' })
  const students = await db.santriCollection.all()
  expect(students.map(({ nama, noInduk }) => [nama, noInduk])).toEqual([
    ['Pergi', ''],
    ['Citra', '7'],
  ])
  expect(students[0]?.faceEmbedding).toBe('[1]')
  container.dispose()
  db.close()
})
