import { readPhotoText } from '@/core/media'
import type { RiwayatEntry } from './entries'

type Photos = Pick<RiwayatEntry, 'faceSnapshot' | 'faceSnapshotUrl'>

export const hasPhoto = ({ faceSnapshot, faceSnapshotUrl }: Photos) =>
  !!(faceSnapshot?.trim() || faceSnapshotUrl?.trim())

/** What this device took, otherwise what the school keeps; none when there is no photo or a damaged one. */
export function photoOf({ faceSnapshot, faceSnapshotUrl }: Photos): string | null {
  const address = faceSnapshotUrl?.trim() ?? ''
  const isPicture = address.startsWith('data:image/')
  const taken = faceSnapshot?.trim() || (isPicture ? address : '')
  if (taken) {
    // A device may have stored the bare base64, which alone would look like a path.
    const picture = `data:image/jpeg;base64,${taken.slice(taken.lastIndexOf(',') + 1)}`
    if (readPhotoText(picture)) return picture
    console.warn('⚠️ [Riwayat] Gagal decode base64 snapshot')
  }
  return isPicture ? null : address || null
}

/** "87.3%", whether the record holds 0.873 or 87.3. */
export const similarityLabel = (similarity: number) =>
  `${(similarity <= 1 ? similarity * 100 : similarity).toFixed(1)}%`
