import { asJsonMap, type JsonMap } from '@/core/json'
import type { SlotName } from '../samples'

interface Known {
  readonly fotoUrl: string | null
  /** Whether this device has a face of the student. */
  readonly isEnrolled: boolean
  /** Photos of an enrolment that the school has yet to receive. */
  readonly waiting: JsonMap | null
  /** The enrolment as the school tells of it. */
  readonly enrolment: JsonMap | null
}

/** Where each slot's photo may be found, the best place first. */
export function slotSources({ fotoUrl, isEnrolled, waiting, enrolment }: Known): Record<SlotName, string[]> {
  const { masterFoto, foto, enrollmentFoto, embedding, samplePhotos } = enrolment ?? {}
  const isKnown = isEnrolled || enrolment?.isEnrolled === true || (embedding ?? null) !== null
  const samples = waiting ?? asJsonMap(samplePhotos)
  // Most schools name one photo several times. If it doesn't come, asking again would only take longer.
  const texts = (...photos: unknown[]) => [
    ...new Set(photos.filter((photo): photo is string => typeof photo === 'string' && photo.trim() !== '')),
  ]
  return {
    // An earlier enrolment's copy comes last: nobody would be recognised by a face as small as that.
    slot1: texts(masterFoto, foto, isKnown ? null : enrollmentFoto, fotoUrl, samples.slot1),
    slot2: texts(samples.slot2, isKnown ? enrollmentFoto : null),
    slot3: texts(samples.slot3),
  }
}
