import type { SantriModel } from '@/core/database'
import { LocalHits } from '../local-hits'
import { type MultiFacePoseStatus, poseLabels } from './pose'

/** "matched" is somebody who has just been recorded, and nobody else. */
export type TrackedFaceVisualStatus =
  'detecting' | 'analyzing' | 'matched' | 'unmatched' | 'ambiguous' | 'alreadyScanned' | 'poseWarning'

export interface FaceCaption {
  readonly status: TrackedFaceVisualStatus
  readonly label: string
  readonly sublabel?: string
}

/** What one look at a face has shown. */
export type FaceOutcome =
  | { readonly kind: 'found'; readonly santri: SantriModel; readonly similarity: number }
  /** On the device the next look decides. */
  | { readonly kind: 'pending'; readonly santriId: string }
  | { readonly kind: 'ambiguous'; readonly label: string }
  | { readonly kind: 'unknown'; readonly label: string; readonly similarity: number }

interface Circumstances {
  readonly pose: MultiFacePoseStatus
  /** Who has been recorded already. */
  readonly attended: ReadonlySet<string>
  /** In milliseconds, as all times here. */
  readonly now: number
}

const ANSWER_HOLDS_MS = 6000
const GAP_MS = 1200
const CONFIRMING_GAP_MS = 450
const ONLINE_MISS_KEEPS_MS = 8000

export const percent = (similarity: number) => `${Math.round(similarity)}%`

const newcomer: FaceCaption = { status: 'detecting', label: 'Mendeteksi...' }

/** One person in view, from frame to frame: looked at when the face holds still, and not too often. */
export class TrackedFace extends LocalHits {
  lastSeenAt = 0
  #caption = newcomer
  #stableFrames = 0
  #analysedAt = Number.NEGATIVE_INFINITY
  #missedOnlineAt = Number.NEGATIVE_INFINITY
  /** Whom the screen has answered for. */
  #matched: { readonly santriId: string; readonly name: string; readonly at: number } | null = null

  get caption(): FaceCaption {
    return this.#caption
  }

  /** What the box says now. `isDue` when the face is to be recognised in this frame. */
  see({ pose, attended, now }: Circumstances): { caption: FaceCaption; isDue: boolean } {
    this.lastSeenAt = now
    const isHeld = this.#matched !== null && now - this.#matched.at < ANSWER_HOLDS_MS
    const isRecorded = this.#matched !== null && attended.has(this.#matched.santriId)
    // Until then the box tells that it was just now.
    const isNews = isHeld && this.#caption.status === 'matched'
    if (this.#matched && isRecorded && !isNews) this.#caption = recordedBefore(this.#matched.name)
    if (isHeld) return { caption: this.#caption, isDue: false }

    // Who has been recorded reads nothing else, but is looked at again: another one may have taken the place.
    const wait = (caption: FaceCaption) => ({ caption: isRecorded ? this.#caption : caption, isDue: false })
    if (pose !== 'ready') {
      this.#stableFrames = 0
      return wait({ status: 'poseWarning', label: poseLabels[pose] })
    }
    if (++this.#stableFrames < 2) return wait({ status: 'detecting', label: 'Menstabilkan...' })
    const gap = this.isConfirming(now) ? CONFIRMING_GAP_MS : GAP_MS
    if (now - this.#analysedAt < gap) return wait(this.#caption)
    if (!isRecorded) this.#caption = { status: 'analyzing', label: 'Mengenali...' }
    return { caption: this.#caption, isDue: true }
  }

  /** Somebody was recognised here after that time. */
  isAnsweredSince(time: number): boolean {
    return this.#matched !== null && this.#matched.at > time
  }

  /** Too long out of sight to be called by a name: another one may stand there now. */
  doubt(): void {
    this.#matched = null
    this.#caption = newcomer
  }

  /** The screen has answered for this student at this face. */
  isKnownAs(serverId: string): boolean {
    return this.#matched?.santriId === serverId
  }

  /** The school does not know everybody, and is not asked for the same stranger again at once. */
  needsOnlineTry(now: number): boolean {
    return now - this.#missedOnlineAt >= ONLINE_MISS_KEEPS_MS
  }

  missOnline(now: number): void {
    this.#missedOnlineAt = now
  }

  /** The words stay until the next look: on a slow device nobody could read them otherwise. */
  conclude(outcome: FaceOutcome | undefined, now: number): void {
    this.#analysedAt = now
    if (!outcome || (outcome.kind === 'pending' && this.isKnownAs(outcome.santriId))) return
    this.#matched = null
    this.#caption = captionOf(outcome)
  }

  /** `status` is the screen's answer to a student; without one nothing was recorded, and the face is tried again. */
  answer({ serverId, nama }: SantriModel, similarity: number, status: string | undefined, now: number): void {
    const name = nama || 'Santri'
    this.#analysedAt = now
    this.#matched = status ? { santriId: serverId, name, at: now } : null
    this.#caption = answerCaption(name, similarity, status)
  }
}

function captionOf(outcome: FaceOutcome): FaceCaption {
  switch (outcome.kind) {
    case 'pending':
      return { status: 'analyzing', label: 'Memverifikasi...' }
    case 'ambiguous':
      return { status: 'ambiguous', label: outcome.label }
    case 'unknown':
      return unmatched(outcome.label, outcome.similarity)
    // Nearer to this student than this face is another one.
    case 'found':
      return unmatched('Tidak Dikenal', outcome.similarity)
  }
}

const unmatched = (label: string, similarity: number): FaceCaption => ({
  status: 'unmatched',
  label,
  ...(similarity > 0 && { sublabel: percent(similarity) }),
})

const recordedBefore = (label: string): FaceCaption => ({
  status: 'alreadyScanned',
  label,
  sublabel: 'Sudah Absen',
})

function answerCaption(label: string, similarity: number, status = 'Belum Tercatat'): FaceCaption {
  if (status === 'Sudah Absen') return recordedBefore(label)
  if (status === 'Hadir' || status === 'Terlambat') {
    return { status: 'matched', label, sublabel: `${status} • ${percent(similarity)}` }
  }
  return { status: 'poseWarning', label, sublabel: status }
}
