import { expect, test } from 'vitest'
import { createSchool } from './index'
import { call, visitor } from './testing'

const scan = (localId: string, more = {}) => ({
  localId,
  siswaId: 'siswa-1',
  kegiatanId: 'kegiatan-7',
  namaKegiatan: 'Sekolah Formal',
  waktuScan: '2026-03-04T01:00:00.000Z',
  status: 'Hadir',
  metodeVerifikasi: 'RFID',
  ...more,
})
const now = new Date('2026-03-04T03:00:00Z')
const epoch = '1970-01-01T00:00:00.000Z'

test('an attendance exists once for each student, activity and day, and being there outweighs "Alpa"', async () => {
  const { app } = createSchool({ now })
  const ask = await visitor(app, 'guru')
  const send = async (...absensiList: unknown[]) =>
    (await ask('POST', '/absensi/sync', { absensiList })).body.successIds
  const stored = async () => {
    const { data } = (await ask('GET', '/absensi/riwayat?tanggalMulai=2026-03-04&tanggalSelesai=2026-03-04'))
      .body
    return data.map((row: { id: string; status: string; waktuScan: string }) => [
      row.id,
      row.status,
      row.waktuScan,
    ])
  }

  expect(await send(scan('a', { status: 'Alpa' }), scan('b', { siswaId: 'tidak-ada' }))).toEqual(['a'])
  await send(scan('a', { status: 'Alpa' }))
  expect(await send(scan('c'))).toEqual(['c'])
  await send(scan('d', { status: 'Alpa' }))
  expect(await stored()).toEqual([['a', 'Hadir', '08:00:00']])
  // A device may change its own record, even if another device's record began the row.
  await send(scan('c', { status: 'Terlambat' }), scan('d', { status: 'Hadir' }))
  expect(await stored()).toEqual([['a', 'Terlambat', '08:00:00']])
  await send(scan('c'))
  expect(await stored()).toEqual([['a', 'Hadir', '08:00:00']])
  // 23:30 WIB of the day before: the record has moved to another day.
  await send(scan('a', { waktuScan: '2026-03-03T16:30:00.000Z' }))
  expect(await stored()).toEqual([])
})

test('a desk may record a student who has left', async () => {
  const { app } = createSchool({ now })
  const ask = await visitor(app, 'guru')
  const { students } = (await ask('GET', `/sync/download?since=${epoch}`)).body.data
  const former = students.find((each: { status: string }) => each.status !== 'aktif')
  const sent = await ask('POST', '/absensi/sync', { absensiList: [scan('a', { siswaId: former.id })] })
  expect(sent.body.successIds).toEqual(['a'])
})

test('a record sent twice is one with its last state, and an old copy does not reopen it', async () => {
  const { app } = createSchool({ now })
  const ask = await visitor(app, 'satpam')
  const guest = { id: 'tamu-1', userId: 'user-satpam', guestName: 'Budi', entryTime: now.toISOString() }
  const send = async (...guests: unknown[]) =>
    (await ask('POST', '/sync/upload', { guests })).body.results.guests.successIds

  expect(await send({ ...guest, exitTime: null }, { ...guest, id: 'tamu-2', entryTime: '10:00' })).toEqual([
    'tamu-1',
  ])
  await send({ ...guest, exitTime: '2026-03-04T04:00:00.000Z' })
  expect(await send({ ...guest, exitTime: null })).toEqual(['tamu-1'])
  expect((await ask('GET', `/sync/download?since=${epoch}`)).body.data.guests).toEqual([
    { ...guest, exitTime: '2026-03-04T04:00:00.000Z' },
  ])
})

test('a download brings what changed since the watermark, and names what it could not deliver', async () => {
  const { app } = createSchool({ now })
  const [guard, teacher] = await Promise.all([visitor(app, 'satpam'), visitor(app, 'guru')])
  const first = (await guard('GET', `/sync/download?since=${epoch}`)).body
  expect(first.data.students).toHaveLength(620)
  expect(first.data.schedules.every((row: { userId: string }) => row.userId === 'user-satpam')).toBe(true)

  await new Promise(resolve => setTimeout(resolve, 2))
  const { syncedAt } = (await guard('GET', '/sync/download')).body
  await teacher('PUT', '/absensi/face-enrollment/siswa-2', { faceEmbedding: [0.1, 0.2] })
  await call(app, 'POST', '/school/withhold', { modules: ['schedules'] })
  const next = (await guard('GET', `/sync/download?since=${syncedAt}`)).body
  expect(next.data.students).toMatchObject([{ id: 'siswa-2', faceEmbedding: '[0.1,0.2]' }])
  expect(next).toMatchObject({ partialWarnings: ['schedules'], data: { schedules: [], notifications: [] } })
  expect((await teacher('GET', `/sync/download?since=${epoch}`)).body.data).not.toHaveProperty('schedules')
})

test('a refused request changes nothing, and `/school/received` lists all requests', async () => {
  const { app } = createSchool({ now })
  const ask = await visitor(app, 'guru')
  await call(app, 'POST', '/school/faults', { path: '/api/absensi/sync', kind: 'refused', times: 2 })
  const body = { absensiList: [scan('a')] }
  const statuses = []
  for (let attempt = 0; attempt < 3; attempt++)
    statuses.push((await ask('POST', '/absensi/sync', body)).status)
  expect(statuses).toEqual([503, 503, 200])
  const received = (await call(app, 'GET', '/school/received')).body
  expect(received.filter((entry: { path: string }) => entry.path === 'absensi/sync')).toHaveLength(3)
  expect(received.at(-1)).toMatchObject({ method: 'POST', body })
})
