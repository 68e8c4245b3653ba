import type { Platform } from '@/platform'
import type { PictureSize } from '@/platform/pictures'

/** The size at which the longer side is at most `longestSide`; a small picture stays as it is. */
export const fitted = ({ width, height }: PictureSize, longestSide: number): PictureSize => {
  const scale = Math.min(longestSide / Math.max(width, height), 1)
  return { width: Math.round(width * scale), height: Math.round(height * scale) }
}

/** "data:image/jpeg;base64,…", as records and enrolments hold their photos. */
export async function dataUriOf(photo: Blob): Promise<string> {
  return `data:image/jpeg;base64,${await base64Of(photo)}`
}

export async function base64Of(photo: Blob): Promise<string> {
  const bytes = new Uint8Array(await photo.arrayBuffer())
  const parts: string[] = []
  // A call cannot take any number of arguments.
  for (let start = 0; start < bytes.length; start += 8192) {
    parts.push(String.fromCharCode(...bytes.subarray(start, start + 8192)))
  }
  return btoa(parts.join(''))
}

/** A camera's photo, light enough to travel inside a record; none when the file is no picture. */
export async function lightPhotoText(
  { pictures }: Pick<Platform, 'pictures'>,
  photo: Blob,
): Promise<string | null> {
  const picture = await pictures.open(photo)
  if (!picture) return null
  try {
    return await dataUriOf(await pictures.toJpeg(picture, fitted(picture, 640), 35))
  } finally {
    picture.close()
  }
}
