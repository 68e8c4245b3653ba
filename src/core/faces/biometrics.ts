import {
  filterSantriEmbeddingEmpty,
  filterSantriHasEmbedding,
  type LocalDatabase,
  localDatabaseProvider,
  not,
  type SantriModel,
  type Stored,
  watchDatabase,
  withoutFace,
} from '@/core/database'
import { provider } from '@/core/state'
import { DEVICE_MODEL, type Embedding, isFaceEmbeddingPresent, parseEmbeddingText } from './embedding'
import { type FaceMatchResult, type FaceTemplate, findBestFaceMatch } from './matcher'

const MOST_TEMPLATES = 3000

/** What is stored of a student's face. */
export interface StoredFace {
  /** A JSON array of numbers; null deletes the face. */
  readonly embedding: string | null
  readonly enrolledAt?: Date | null
  readonly sampleCount: number
  readonly modelVersion?: string | null
  /** Whether the school has it so. False without an embedding is a deletion that the school has yet to hear of. */
  readonly synced?: boolean
  /** The embedding from which this one was decided: what was stored meanwhile is newer, and stays. */
  readonly replaces?: string | null
}

/** The faces of the enrolled students in memory, where a frame finds its student without the database. */
export class FaceBiometrics {
  #templates: FaceTemplate[] | null = null
  #fingerprint = ''
  /** False as soon as a student changes: in this page, another tab, or the service worker. */
  #isCurrent = false
  #warming: Promise<void> | null = null
  #watching: AbortController | null = null

  constructor(private readonly database: LocalDatabase) {}

  /** Call it before matching: it does something only when the stored faces may have changed. */
  async warmUpFaceCache(): Promise<void> {
    if (this.#isCurrent) return
    this.#warming ??= this.#warmUp().finally(() => {
      this.#warming = null
    })
    await this.#warming
  }

  /** Everybody who has a face on this device, with it. */
  loadStudentsForCache(): Promise<Stored<SantriModel>[]> {
    return this.database.santriCollection
      .find(filterSantriHasEmbedding, not(filterSantriEmbeddingEmpty))
      .all()
  }

  cachedFaceTemplates(): readonly FaceTemplate[] {
    return this.#templates ?? []
  }

  /** None when nobody is enrolled, or the cache is cold. */
  matchCachedTemplates(probe: Embedding, options?: { onlyUnsynced?: boolean }): FaceMatchResult | null {
    return findBestFaceMatch(probe, this.cachedFaceTemplates(), options)
  }

  clearFaceTemplateCache(): void {
    this.#watching?.abort()
    this.#watching = this.#templates = null
    this.#fingerprint = ''
    this.#isCurrent = false
  }

  /** The only way to store or delete a face. False when nothing was stored. */
  async updateSantriFaceEmbedding(
    { id, serverId }: Pick<SantriModel, 'id' | 'serverId'>,
    { embedding, enrolledAt, sampleCount, modelVersion, synced = embedding === null, replaces }: StoredFace,
  ): Promise<boolean> {
    const { santriCollection } = this.database
    const isStored = await this.database.write([santriCollection], async () => {
      const [known] = serverId ? await santriCollection.withKeys([serverId]) : []
      const student = known ?? (id === undefined ? null : await santriCollection.get(id))
      if (!student) {
        console.warn(
          `⚠️ [LocalDataService] updateSantriFaceEmbedding: Santri tidak ditemukan (serverId: ${serverId}, id: ${id})`,
        )
        return false
      }
      if (replaces !== undefined && student.faceEmbedding !== replaces) return false
      await santriCollection.put({
        ...student,
        faceEmbedding: embedding,
        faceEnrolledAt: embedding === null ? null : (enrolledAt ?? new Date()),
        faceModelVersion: embedding === null ? null : (modelVersion ?? DEVICE_MODEL),
        faceSampleCount: embedding === null ? 0 : sampleCount,
        faceEmbeddingSynced: synced,
      })
      return true
    })
    this.clearFaceTemplateCache()
    return isStored
  }

  async #warmUp(): Promise<void> {
    const isCleared = this.#watch()
    try {
      this.#isCurrent = true
      const { santriCollection } = this.database
      const students = await santriCollection.find(withoutFace).all()
      const fingerprint = fingerprintOf(students)
      if (this.#templates && fingerprint === this.#fingerprint) return
      const templates = cacheFaceTemplates(students, await this.loadStudentsForCache())
      if (isCleared.aborted) return
      this.#templates = templates
      this.#fingerprint = fingerprint
      console.info(`⚡ [FaceBiometrics] Biometric cache warmed up with ${templates.length} templates in RAM.`)
    } catch (error) {
      this.#isCurrent = false
      console.warn(`⚠️ [FaceBiometrics] Gagal memanaskan cache template: ${error}`)
    }
  }

  /** Hears every change of a student until the cache is cleared. */
  #watch(): AbortSignal {
    if (this.#watching) return this.#watching.signal
    this.#watching = new AbortController()
    let changes = 0
    watchDatabase(
      () => this.database.santriCollection.count(),
      () => {
        if (changes++ > 0) this.#isCurrent = false
      },
      this.#watching.signal,
    )
    return this.#watching.signal
  }
}

/** Changes with every enrolment, deletion and upload. A download that stores the same faces again changes nothing. */
function fingerprintOf(students: readonly SantriModel[]): string {
  return students
    .filter(student => student.faceModelVersion !== null || student.faceEnrolledAt !== null)
    .map(({ serverId, faceEnrolledAt, faceModelVersion, faceSampleCount, faceEmbeddingSynced }) =>
      [serverId, faceEnrolledAt?.getTime(), faceModelVersion, faceSampleCount, faceEmbeddingSynced].join(':'),
    )
    .join('|')
}

/** The stored texts take more memory than all else together, so the templates keep the students without them. */
function cacheFaceTemplates(
  withoutFaces: readonly SantriModel[],
  enrolled: readonly SantriModel[],
): FaceTemplate[] {
  const students = new Map(withoutFaces.map(student => [student.serverId, student]))
  const templates: FaceTemplate[] = []
  for (const { serverId, faceEmbedding, faceModelVersion } of enrolled) {
    const student = students.get(serverId)
    const embedding = isFaceEmbeddingPresent({ faceEmbedding }) && parseEmbeddingText(faceEmbedding)
    if (!student || !embedding) continue
    if (templates.length === MOST_TEMPLATES) {
      console.warn(`⚠️ [FaceBiometrics] Template cache mencapai batas maksimal (${MOST_TEMPLATES}).`)
      break
    }
    templates.push({ student, embedding, modelVersion: faceModelVersion ?? DEVICE_MODEL })
  }
  return templates
}

export const faceBiometricsProvider = provider(watch => new FaceBiometrics(watch(localDatabaseProvider)))
