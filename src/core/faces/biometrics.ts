import {
  filterSantriEmbeddingEmpty,
  filterSantriHasEmbedding,
  isAtSchool,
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
/** Beyond this many, reading all faces is quicker than looking each one up. */
const MANY = 100

/** What is stored of a student's face. */
export interface StoredFace {
  /** A JSON array of numbers; null deletes the face. */
  readonly embedding: string | null
  readonly enrolledAt?: Date | null
  readonly sampleCount: number
  readonly modelVersion?: string | null
  /** Whether the school has the same. False without an embedding: the school does not know of the deletion yet. */
  readonly synced?: boolean
  /** The embedding that this one may replace. If another one was stored meanwhile, that one is newer and stays. */
  readonly replaces?: string | null
}

/** Keeps the faces of the enrolled students in memory, so that a camera's frame is matched without the database. */
export class FaceBiometrics {
  #templates: readonly FaceTemplate[] | null = null
  /** By `serverId`: a text that changes whenever the student's face does, see `markOf`. */
  #marks = new Map<string, string>()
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

  /** All students with a face on this device, including the face. */
  loadStudentsForCache(): Promise<Stored<SantriModel>[]> {
    return this.database.santriCollection
      .find(filterSantriHasEmbedding, not(filterSantriEmbeddingEmpty))
      .all()
  }

  cachedFaceTemplates(): readonly FaceTemplate[] {
    return this.#templates ?? []
  }

  /** None when nobody is enrolled, or the faces have not been read yet. */
  matchCachedTemplates(probe: Embedding, options?: { onlyUnsynced?: boolean }): FaceMatchResult | null {
    const templates = this.cachedFaceTemplates()
    // Whoever was registered anew, for the next school level, has left as one student and come as another.
    const present = templates.filter(({ student }) => isAtSchool(student))
    const match = findBestFaceMatch(probe, present, options)
    return match?.isMatch ? match : findBestFaceMatch(probe, templates, options)
  }

  clearFaceTemplateCache(): void {
    this.#watching?.abort()
    this.#watching = this.#templates = null
    this.#marks = new Map()
    this.#isCurrent = false
  }

  /** The only way for a page to store or delete a face. False when nothing was stored. */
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
    this.#forget(serverId)
    return isStored
  }

  /** Reads only changed faces, so that a desk is not slowed down while hundreds arrive one by one. */
  async #warmUp(): Promise<void> {
    const isCleared = this.#watch()
    try {
      this.#isCurrent = true
      const { santriCollection } = this.database
      const students = await santriCollection.find(withoutFace).all()
      const marks = new Map(students.map(student => [student.serverId, markOf(student)]))
      const changed = [...marks.keys()].filter(each => marks.get(each) !== this.#marks.get(each))
      const read = changed.length > MANY ? this.loadStudentsForCache() : santriCollection.withKeys(changed)
      const templates = templatesOf(students, this.cachedFaceTemplates(), new Set(changed), await read)
      if (isCleared.aborted) return
      this.#templates = templates
      this.#marks = marks
      if (changed.length === 0) return
      console.info(`⚡ [FaceBiometrics] Biometric cache warmed up with ${templates.length} templates in RAM.`)
    } catch (error) {
      this.#isCurrent = false
      console.warn(`⚠️ [FaceBiometrics] Gagal memanaskan cache template: ${error}`)
    }
  }

  /** This student's face is read anew, also when it is being read right now. */
  #forget(serverId: string): void {
    const forget = () => {
      this.#marks.delete(serverId)
      this.#isCurrent = false
    }
    forget()
    void this.#warming?.then(forget)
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

/** Changes with every enrolment, deletion and upload. A download that stores the same face again changes nothing. */
const markOf = ({ faceEnrolledAt, faceModelVersion, faceSampleCount, faceEmbeddingSynced }: SantriModel) =>
  [faceEnrolledAt?.getTime(), faceModelVersion, faceSampleCount, faceEmbeddingSynced].join(':')

/**
 * The templates keep students without the stored text of their face, which would take most of the memory. Name and
 * room are always up to date, because new records copy them from here.
 */
function templatesOf(
  students: readonly SantriModel[],
  known: readonly FaceTemplate[],
  changed: ReadonlySet<string>,
  read: readonly SantriModel[],
): FaceTemplate[] {
  const former = new Map(known.map(template => [template.student.serverId, template]))
  const faces = new Map(read.map(student => [student.serverId, student.faceEmbedding]))
  const templates: FaceTemplate[] = []
  // More have left with every year. They must not take the places of new students.
  const presentFirst = students.toSorted((a, b) => Number(isAtSchool(b)) - Number(isAtSchool(a)))
  for (const student of presentFirst) {
    const { serverId, faceModelVersion } = student
    const embedding = changed.has(serverId)
      ? readFace(faces.get(serverId) ?? null)
      : former.get(serverId)?.embedding
    if (!embedding) continue
    if (templates.length === MOST_TEMPLATES) {
      console.warn(`⚠️ [FaceBiometrics] Template cache mencapai batas maksimal (${MOST_TEMPLATES}).`)
      break
    }
    templates.push({ student, embedding, modelVersion: faceModelVersion ?? DEVICE_MODEL })
  }
  return templates
}

const readFace = (faceEmbedding: string | null) =>
  isFaceEmbeddingPresent({ faceEmbedding }) ? parseEmbeddingText(faceEmbedding) : null

export const faceBiometricsProvider = provider(watch => new FaceBiometrics(watch(localDatabaseProvider)))
