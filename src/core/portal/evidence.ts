import type { SchoolApi } from '@/core/api/contract'
import { asJsonMap, textOr } from '@/core/json'
import type { EvidenceRef } from './sections'

/** The photos of one record: families' records only say whether there are any. Empty without a photo. */
export async function fetchEvidence(
  api: Pick<SchoolApi, 'apiGet'>,
  type: EvidenceRef['type'],
  id: string,
  signal?: AbortSignal,
): Promise<string> {
  const answer = await api.apiGet('portal-santri/evidence', { queryParameters: { type, id }, signal })
  return textOr(asJsonMap(answer).bukti_foto, '').trim()
}

/** One text may hold several photos, as a JSON list. */
export function photosIn(text: string): readonly string[] {
  if (!text.startsWith('[') || !text.endsWith(']')) return [text]
  try {
    const photos: unknown = JSON.parse(text)
    return Array.isArray(photos) && photos.every(photo => typeof photo === 'string') ? photos : [text]
  } catch {
    return [text]
  }
}
