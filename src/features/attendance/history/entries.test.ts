import { expect, test, vi } from 'vitest'
import { AbsensiModel } from '@/core/database'
import { parseRiwayatDateTime, parseRiwayatEntry, riwayatEntryFromLocal } from './entries'
import { photoOf, similarityLabel } from './photos'

test.each([
  ['2026-03-03', '04:31:00', '2026-03-02T21:31:00.000Z'],
  [' 2026-03-03 ', '04:31', '2026-03-02T21:31:00.000Z'],
  ['2026-03-03', '-', '2026-03-02T17:00:00.000Z'],
  ['2026-03-03', null, '2026-03-02T17:00:00.000Z'],
])('%j at %j', (tanggal, waktuScan, moment) => {
  expect(parseRiwayatDateTime(tanggal, waktuScan).toISOString()).toBe(moment)
})

test('fields that the school leaves out get a default, and unreadable ones are refused', () => {
  const day = { tanggal: '2026-03-03' }
  const missing = { namaLengkap: '-', namaKamar: '-', namaKegiatan: '-', status: '-', nis: '', kategori: '' }
  expect(parseRiwayatEntry(day)).toMatchObject({ ...missing, id: '', verificationMethod: 'RFID' })
  expect(parseRiwayatEntry({ ...day, faceSimilarity: 0.9 }).verificationMethod).toBe('FACE')
  expect(parseRiwayatEntry({ ...day, namaAsrama: '-', nis: 240001 })).toMatchObject({
    namaAsrama: '',
    nis: '240001',
  })
  expect(() => parseRiwayatEntry({ ...day, status: 1 })).toThrow('status')
})

test.each([
  ['1446253060', null, 'RFID'],
  ['', null, 'FACE'],
  ['1446253060', 'FACE', 'FACE'],
])('a record of this device with card %j and method %j', (rfidUid, verificationMethod, method) => {
  const record = { ...AbsensiModel.create({} as never), rfidUid, verificationMethod }
  expect(riwayatEntryFromLocal(record).verificationMethod).toBe(method)
})

test.each([
  ['data:image/png;base64,Zm90bw==', 'data:image/png;base64,eA==', 'data:image/jpeg;base64,Zm90bw=='],
  ['/9j/4AAQ', null, 'data:image/jpeg;base64,/9j/4AAQ'],
  [' ', 'data:image/png;base64,eA==', 'data:image/jpeg;base64,eA=='],
  ['damaged!', '/uploads/1.jpg', '/uploads/1.jpg'],
  [null, 'data:image/png;base64,damaged!', null],
  [null, null, null],
])('the photo of %j and %j', (faceSnapshot, faceSnapshotUrl, photo) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(photoOf({ faceSnapshot, faceSnapshotUrl })).toBe(photo)
})

test.each([
  [0.873, '87.3%'],
  [87.3, '87.3%'],
  [1, '100.0%'],
])('%d is shown as %s', (similarity, label) => {
  expect(similarityLabel(similarity)).toBe(label)
})
