import 'fake-indexeddb/auto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { AbsensiModel, createLocalDatabase, SantriModel } from '@/core/database'
import { findSantriByCardUid } from './find-santri'
import { loadTodayAttendanceRecords } from './today'

const database = createLocalDatabase('desk-data')

beforeAll(async () => {
  await database.open()
  const cards = [null, '', '1446253060', '0000004711', 'B1A20000']
  await database.santriCollection.putAll(
    cards.map((rfidUid, index) =>
      SantriModel.create({
        serverId: `S${index}`,
        noInduk: `24000${index}`,
        nama: `Santri ${index}`,
        kelas: '7A',
        kamar: 'A1',
        status: 'aktif',
        rfidUid,
      }),
    ),
  )
})
afterAll(() => database.close())

test.each([
  ['1446253060', 'usb', 'S2'],
  ['04123456', 'nfc', 'S2'],
  ['4711', 'usb', 'S3'],
  ['B1:A2:00:00', 'nfc', 'S4'],
  ['0000000001', 'usb', undefined],
  ['', 'usb', undefined],
  [' - ', 'nfc', undefined],
] as const)('card %j from %s belongs to %s', async (raw, source, serverId) => {
  expect((await findSantriByCardUid(database, raw, source))?.serverId).toBe(serverId)
})

test("today's records are those of the school's day, named, one for each student and activity", async () => {
  const record = (localId: string, santriServerId: string, time: string) =>
    AbsensiModel.create({
      localId,
      santriServerId,
      namaSantri: '',
      namaKamar: '',
      kegiatanServerId: 'K1',
      namaKegiatan: 'Subuh',
      rfidUid: '',
      waktuScan: new Date(`2026-03-${time}+07:00`),
      status: 'Hadir',
      createdAt: new Date(0),
      synced: false,
    })
  await database.absensiCollection.putAll([
    record('yesterday', 'S1', '04T23:59'),
    record('first', 'S1', '05T00:00'),
    record('again', 'S1', '05T04:30'),
    record('other', 'S2', '05T05:00'),
  ])
  const records = await loadTodayAttendanceRecords(database, new Date('2026-03-05T12:00+07:00'))
  expect(records.map(each => [each.localId, each.namaSantri])).toEqual([
    ['other', 'Santri 2'],
    ['again', 'Santri 1'],
  ])
})
