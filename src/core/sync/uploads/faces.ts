import { apiPath } from '@/core/api/path'
import {
  filterSantriEmbeddingEmpty,
  filterSantriEmbeddingUnsynced,
  filterSantriHasEmbedding,
  type LocalDatabase,
  markSent,
  not,
  type SantriModel,
  type Stored,
} from '@/core/database'
import { parseDecimal } from '@/core/numbers'
import { isRefusal, mapOf, type UploadContext } from './channel'

/** Students whose face the school has not received yet. */
export function getPendingFaceEmbeddings(db: LocalDatabase): Promise<Stored<SantriModel>[]> {
  return db.santriCollection
    .find(filterSantriEmbeddingUnsynced, filterSantriHasEmbedding, not(filterSantriEmbeddingEmpty))
    .all()
}

/** A JSON array, or numbers between commas. One unreadable number makes the whole unusable. */
export function parseEmbeddingForUpload(text: string): number[] | null {
  try {
    const parts: unknown = text.trim().startsWith('[') ? JSON.parse(text) : text.split(',')
    const numbers = (parts as unknown[]).map(part => parseDecimal(String(part)))
    return numbers.length > 0 && numbers.every(number => number !== null) ? numbers : null
  } catch {
    return null
  }
}

function faceUploadItem(student: SantriModel) {
  const faceEmbedding = parseEmbeddingForUpload(student.faceEmbedding ?? '')
  return {
    faceEmbedding,
    ...(faceEmbedding?.length === 192 && { faceEmbedding192d: faceEmbedding }),
    faceModelVersion: student.faceModelVersion ?? 'mobilefacenet-192d',
  }
}

/** Finishes the enrolments whose own upload failed. One that fails again waits for the next run. */
export async function uploadPendingFaceEmbeddings(context: UploadContext): Promise<void> {
  const { db, log, ownedBy } = context
  try {
    const students = await getPendingFaceEmbeddings(db)
    if (students.length === 0) return
    log(`📤 [SYNC] Mengunggah ${students.length} embedding wajah yang pending...`)
    let accepted = 0
    for (const student of students) {
      if (!(await ownedBy())) break
      if (await uploadFace(context, student)) accepted++
    }
    if (accepted > 0) log(`✅ [SYNC] ${accepted}/${students.length} embedding wajah berhasil diunggah.`)
  } catch (error) {
    log(`⚠️ [SYNC] Gagal memproses pending face embeddings: ${error}`)
  }
}

async function uploadFace(
  { api, db, log, refusals }: UploadContext,
  student: Stored<SantriModel>,
): Promise<boolean> {
  const { serverId, nama } = student
  if (refusals.isResting(serverId, student)) return false
  const item = faceUploadItem(student)
  if (!item.faceEmbedding) {
    log(`⚠️ [SYNC] Embedding santri ${nama} tidak valid, dilewati.`)
    return false
  }
  try {
    const samplePhotos = await db.pendingFaceSamples.get(serverId)
    const body = samplePhotos ? { ...item, samplePhotos } : item
    const answer = mapOf(await api.apiPut(apiPath`absensi/face-enrollment/${serverId}`, body))
    const isAccepted = answer?.success === true || (answer?.data ?? null) !== null
    if (isAccepted) await finishEnrolment(db, serverId, item)
    else refusals.add(serverId, student)
    return isAccepted
  } catch (error) {
    if (isRefusal(error)) refusals.add(serverId, student)
    log(`⚠️ [SYNC] Gagal upload embedding ${nama}: ${error}. Akan dicoba ulang.`)
    return false
  }
}

/** A face enrolled anew during the upload keeps waiting, and so do its photos. */
function finishEnrolment(db: LocalDatabase, serverId: string, sent: unknown): Promise<void> {
  return db.write([db.santriCollection, { name: 'pendingFaceSamples' }], async () => {
    await markSent(db.santriCollection, new Map([[serverId, sent]]), faceUploadItem)
    const [student] = await db.santriCollection.withKeys([serverId])
    if (student?.faceEmbeddingSynced ?? true) await db.pendingFaceSamples.delete(serverId)
  })
}
