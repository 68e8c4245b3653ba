import { normalizeCardUid } from '@/core/cards'
import { SantriModel } from '@/core/database'
import type { JsonMap } from '@/core/json'
import { keepLocalUnsyncedFaceStudent } from '../wire'
import { mergeStudentFaceFields } from './face-fields'
import type { DownloadRun } from './run'
import type { ServerRecord } from './server-record'
import { listStep, type Step, uniqueRecords } from './steps'

/** The students of the answer; also gives them to `received`, by `serverId`. */
export function studentStep(run: DownloadRun, received: Map<string, SantriModel>): Promise<Step | null> {
  const sources = new Map<SantriModel, JsonMap>()
  const { santriCollection } = run.context.db.database
  const read = (from: ServerRecord, now: Date) => {
    const student = readStudent(from, now)
    sources.set(student, from.source)
    if (student.serverId) received.set(student.serverId, student)
    return student
  }
  return listStep(run, 'students', santriCollection, read, {
    // A school without students is more likely a school that could not read them.
    replaces: (full, isFilled) => full && isFilled,
    rules: students => ({
      keeps: stored => keepLocalUnsyncedFaceStudent(stored, students),
      inherit: (student, stored) => {
        if (stored.faceEmbeddingSynced && isAnother(student, stored)) return
        student.jenisKelamin ??= stored.jenisKelamin
        const isConfirmedMeanwhile = stored.faceEmbeddingSynced && run.changedFaces.has(stored.serverId)
        Object.assign(
          student,
          isConfirmedMeanwhile
            ? faceOf(stored)
            : mergeStudentFaceFields(sources.get(student) ?? {}, stored, run.now),
        )
      },
    }),
    related: async students => {
      const numbers = students.map(each => each.noInduk).filter(Boolean)
      const found = await Promise.all([
        santriCollection.withKeys(students.map(each => each.serverId)),
        santriCollection.withAny('noInduk', numbers),
      ])
      return uniqueRecords(found.flat())
    },
  })
}

/**
 * A school that begins anew, or goes back to a backup, may give a `serverId` a second time. With their official numbers
 * new students often get their names in capitals, and stay the same.
 */
const isAnother = (student: SantriModel, stored: SantriModel) =>
  student.nama.toLowerCase() !== stored.nama.toLowerCase() &&
  !!student.noInduk &&
  !!stored.noInduk &&
  student.noInduk !== stored.noInduk

const faceOf = (student: SantriModel) => ({
  faceEmbedding: student.faceEmbedding,
  faceEnrolledAt: student.faceEnrolledAt,
  faceModelVersion: student.faceModelVersion,
  faceSampleCount: student.faceSampleCount,
  faceEmbeddingSynced: student.faceEmbeddingSynced,
})

function readStudent(from: ServerRecord, now: Date): SantriModel {
  const card = from.form('rfidUid')
  return SantriModel.whole({
    serverId: from.id('id', 'serverId'),
    noInduk: from.id('noInduk', 'nis'),
    nama: from.text('nama', 'namaLengkap') ?? '',
    kamar: from.text('kamar', 'namaKamar') ?? '',
    kelas: from.text('kelas', 'namaKelas') ?? '',
    status: from.text('status') ?? 'aktif',
    alamat: from.text('alamat'),
    rfidUid: card === null ? null : normalizeCardUid(card),
    fotoUrl: from.text('masterFoto', 'fotoUrl', 'foto'),
    kelasMadin: from.text('kelasMadin', 'namaKelasMadin'),
    jenisKelamin: from.text('jenisKelamin'),
    namaOrangTua: from.text('namaOrangTua', 'namaWali'),
    ...mergeStudentFaceFields(from.source, null, now),
  })
}
