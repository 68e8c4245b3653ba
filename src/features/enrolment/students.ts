import { isAtSchool, type LocalDatabase, type SantriModel, withoutFace } from '@/core/database'
import { isFaceEmbeddingPresent } from '@/core/faces'

/** How many slots are filled: 3 of 3 is a student who is recognised at every desk. */
export type SlotCount = 0 | 1 | 2 | 3

/** The students of each filter, by their slots; null takes everybody. */
export const enrollmentFilters = {
  all: null,
  zeroPhoto: 0,
  onePhoto: 1,
  twoPhoto: 2,
  threePhoto: 3,
} as const
export type EnrollmentFilter = keyof typeof enrollmentFilters

export function faceSlotCount(student: SantriModel): SlotCount {
  const { faceSampleCount, fotoUrl } = student
  if (faceSampleCount > 0) return Math.min(faceSampleCount, 3) as SlotCount
  const photo = fotoUrl?.trim() ?? ''
  return isFaceEmbeddingPresent(student) || (photo !== '' && photo !== '-') ? 1 : 0
}

export function filterFaceIdList(
  students: readonly SantriModel[],
  search: string,
  filter: EnrollmentFilter,
): readonly SantriModel[] {
  const query = search.trim().toLowerCase()
  const wanted = enrollmentFilters[filter]
  return students.filter(student => {
    const { nama, noInduk, kelas, kamar } = student
    const isFound = [nama, noInduk, kelas, kamar].some(text => text.toLowerCase().includes(query))
    return isFound && (wanted === null || faceSlotCount(student) === wanted)
  })
}

/** The active students by name, with the photos that still wait for the school counted in. */
export async function loadFaceIdStudents(db: LocalDatabase): Promise<readonly SantriModel[]> {
  const active = (await db.santriCollection.find(withoutFace).all()).filter(isAtSchool)
  // Faces are long texts, so they are read only for students without a counted photo.
  const uncounted = active.filter(each => each.faceSampleCount < 1 && each.faceModelVersion !== null)
  const withFaces = await db.santriCollection.withKeys(uncounted.map(({ serverId }) => serverId))
  const faces = new Map(withFaces.map(({ serverId, faceEmbedding }) => [serverId, faceEmbedding]))
  const waiting = await db.pendingFaceSamples.counts()
  return active
    .map(student => ({
      ...student,
      faceEmbedding: faces.get(student.serverId) ?? null,
      faceSampleCount: Math.max(student.faceSampleCount, waiting.get(student.serverId) ?? 0),
    }))
    .sort((a, b) => compare(a.nama.toLowerCase(), b.nama.toLowerCase()))
}

const compare = (a: string, b: string) => (a < b ? -1 : a > b ? 1 : 0)
