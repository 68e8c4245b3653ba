import { connectivityServiceProvider } from '@/core/api/connectivity'
import {
  type Embedding,
  hasMatchedNobody,
  isServiceInTrouble,
  onlineFacesProvider,
  santriFromCandidate,
} from '@/core/faces'
import { base64Of } from '@/core/media'
import type { Container } from '@/core/state'
import type { LocalHits } from '../local-hits'
import { isSameSeen, STILL_THERE_MS } from '../recognised'
import { SchoolQuestions } from '../school-questions'
import { type Found, type Look, NEXT_LOOK_MS } from './finding'

/** Why the school has named nobody. */
export interface Unnamed {
  readonly outcome:
    | 'notAsked'
    /** There is time to wait: the next look may hear the answer. */
    | 'awaited'
    /** The school may know the face, but nobody waits for it any longer. */
    | 'late'
    | 'failed'
    /** It has compared the face with all that it knows. */
    | 'noMatch'
    /** It has not said whether it knows the face. */
    | 'noAnswer'
  readonly message: string | null
}

/** All looks at one face share a question, until one of them has decided or the person has left. */
interface Question {
  readonly embedding: Embedding | null
  readonly answer: Promise<Found | Unnamed>
  isOver: boolean
}

/** Between two questions of a device that saves photos. */
const SPARING_GAP_MS = 3000
/** For this long the school is not asked again about a face that it has not known. */
const MISS_KEEPS_MS = 7000

const unnamed = (outcome: Unnamed['outcome'], message: string | null = null): Unnamed => ({
  outcome,
  message,
})

/** What the school's face service says of the person who is looked at. */
export class SchoolFaces {
  readonly #questions = new SchoolQuestions()
  #question: Question | null = null
  #isOnline = true
  /** The last face that the school has not known. */
  #lastMiss = { embedding: null as Embedding | null, at: Number.NEGATIVE_INFINITY }

  constructor(
    private readonly container: Container,
    private readonly hits: LocalHits,
    /** Called when the school has named somebody too late for any look at them. */
    private readonly whoHasLeft: (found: Found, look: Look) => void,
  ) {}

  get isInReach(): boolean {
    return this.#isOnline && !this.container.get(onlineFacesProvider).isOnlineBreakerOpen()
  }

  /**
   * What the school says of this face. Waits only as long as the person surely still stands there; the next look at the
   * same face goes on waiting for the same answer. `isSparing`: few photos may be sent.
   */
  async hear(look: Look, isSparing = false): Promise<Found | Unnamed> {
    const question = this.#questionAbout(look) ?? (await this.#ask(look, isSparing))
    if (!question) return unnamed(this.#questions.isBusy && !this.#isMissed(look) ? 'late' : 'notAsked')
    const { patienceMs } = this.#questions
    const isLate = await this.#questions.isLate(question.answer, Math.min(patienceMs, STILL_THERE_MS))
    if (!isLate) return question.answer
    return unnamed(patienceMs > STILL_THERE_MS ? 'awaited' : 'late')
  }

  /** This look has decided who it is, so no answer is needed any more. */
  endQuestion(look: Look): void {
    const question = this.#questionAbout(look)
    if (question) question.isOver = true
  }

  #questionAbout({ embedding }: Look): Question | null {
    const question = this.#question
    return question && !question.isOver && isSameSeen(question.embedding, embedding) ? question : null
  }

  async #ask(look: Look, isSparing: boolean): Promise<Question | null> {
    this.#isOnline = await this.container.get(connectivityServiceProvider).hasConnection()
    if (!this.isInReach || this.#questions.isBusy || !this.#isDue(look, isSparing)) return null
    const answer = this.#questions.ask(
      () => this.#verify(look),
      ({ outcome }) => outcome !== 'failed',
    )
    this.#question = { embedding: look.embedding, answer, isOver: false }
    void this.#endWithoutLook(this.#question, look)
    return this.#question
  }

  /** To save photos, or a slow school, nobody is asked about twice in a short time, nor when the next look decides. */
  #isDue(look: Look, isSparing: boolean): boolean {
    if (!isSparing && !this.#questions.isSlow) return true
    if (this.#isMissed(look) || this.hits.isConfirming(Date.now())) return false
    return !isSparing || this.#questions.hasPausedFor(SPARING_GAP_MS)
  }

  #isMissed({ embedding }: Look): boolean {
    const { embedding: missed, at } = this.#lastMiss
    return isSameSeen(missed, embedding) && Date.now() - at <= MISS_KEEPS_MS
  }

  /** Whoever still stands there when the answer comes is recognised by the next look. */
  async #endWithoutLook(question: Question, look: Look): Promise<void> {
    const school = await question.answer
    if (look.signal.aborted) return
    await new Promise(resolve => {
      look.signal.addEventListener('abort', resolve, { once: true })
      setTimeout(resolve, NEXT_LOOK_MS)
    })
    if (school.outcome === 'found' && !question.isOver) this.whoHasLeft(school, look)
    question.isOver = true
  }

  async #verify({ embedding, photo }: Look): Promise<Found | Unnamed> {
    const online = this.container.get(onlineFacesProvider)
    try {
      const answer = await online.verifyFaceOnline(await base64Of(await photo()))
      const said = answer.message?.trim() ?? ''
      if (isServiceInTrouble(answer)) {
        online.recordOnlineFailure()
        return unnamed('failed', 'AI Server gangguan, memakai mode lokal')
      }
      online.resetOnlineBreaker()
      const student =
        answer.isMatch && answer.candidate && (await santriFromCandidate(this.container, answer.candidate))
      if (student) return { outcome: 'found', student, similarity: answer.similarity }
      this.#lastMiss = { embedding, at: Date.now() }
      return unnamed(hasMatchedNobody(answer) ? 'noMatch' : 'noAnswer', said || null)
    } catch (error) {
      online.recordOnlineFailure()
      console.info(`ℹ️ [FaceScanner] InsightFace online error: ${error}`)
      return unnamed('failed', 'Koneksi AI server gagal, memakai mode lokal')
    }
  }
}
