import type { SantriModel } from '@/core/database'
import { platformProvider } from '@/core/device'
import { sessionScopeProvider } from '@/core/session/scope'
import { type Container, Notifier } from '@/core/state'
import { showFeedbackSnackBar } from '@/ui/feedback'
import type { EnrollmentCaptureResult } from '../camera/capture'
import { evaluateEnrollmentPhoto, type ImageClarityEvaluation } from '../camera/clarity'
import { enrollFaceFromSlots } from '../enrol'
import { messageOf } from '../message'
import type { CameraSlot, SlotName } from '../samples'
import { loadSlotPhotos } from './load-slots'

export interface SlotSample {
  readonly photo: Blob
  readonly clarity: ImageClarityEvaluation | null
}

interface FaceSlotsState {
  /** Nothing can be saved while "loading", or the photos that have not arrived yet would be lost. */
  readonly stage: 'loading' | 'ready' | 'saving'
  readonly samples: Readonly<Partial<Record<SlotName, SlotSample>>>
  /** Some enrolled photos could not be loaded. A save would replace them unseen. */
  readonly isLacking: boolean
}

/** One student's slots, from the opening of the sheet until they are saved or left. */
export class FaceSlots extends Notifier<FaceSlotsState> {
  constructor(
    container: Container,
    readonly student: SantriModel,
  ) {
    super(container, { stage: 'loading', samples: {}, isLacking: false })
    void this.#load()
  }

  fill(slot: CameraSlot, sample: EnrollmentCaptureResult): void {
    this.container.get(platformProvider).vibration.tap()
    this.patch({ samples: { ...this.state.samples, [slot]: sample } })
  }

  empty(slot: CameraSlot): void {
    const { [slot]: _removed, ...samples } = this.state.samples
    this.patch({ samples })
  }

  /** True once the face is stored. Otherwise the photos stay for another attempt. */
  async save(): Promise<boolean> {
    const { stage, samples } = this.state
    const taken = Object.entries(samples)
    if (stage !== 'ready' || taken.length === 0) return false
    this.patch({ stage: 'saving' })
    const about = this.student.serverId
    try {
      const photos = Object.fromEntries(taken.map(([slot, { photo }]) => [slot, photo]))
      const count = await enrollFaceFromSlots(this.container, this.student, photos)
      const done = `Biometrik centroid (${count} sampel) untuk ${this.student.nama} berhasil didaftarkan!`
      showFeedbackSnackBar(this.container, done, { about })
      return true
    } catch (error) {
      const failure = `Gagal mendaftarkan wajah: ${messageOf(error)}`
      showFeedbackSnackBar(this.container, failure, { isError: true, about })
      return false
    } finally {
      this.patch({ stage: 'ready' })
    }
  }

  async #load(): Promise<void> {
    const { signal } = this.container.get(sessionScopeProvider)
    const found = await loadSlotPhotos(this.container, this.student, signal).catch(() => null)
    const { slot1, slot2, slot3 } = found?.photos ?? {}
    const isLacking = found?.isLacking ?? true
    const platform = this.container.get(platformProvider)
    const loaded = {
      ...(slot1 && { slot1: { photo: slot1, clarity: await evaluateEnrollmentPhoto(platform, slot1) } }),
      ...(slot2 && { slot2: { photo: slot2, clarity: null } }),
      ...(slot3 && { slot3: { photo: slot3, clarity: null } }),
    }
    // What was taken meanwhile is newer.
    this.patch({ stage: 'ready', isLacking, samples: { ...loaded, ...this.state.samples } })
  }
}
