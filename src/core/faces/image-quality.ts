import { type PictureDevice, spreadOf } from './grey-levels'

export interface ImageQuality {
  readonly valid: boolean
  /** "OK", or what is wrong with the photo. */
  readonly reason: string
  /** Mean and standard deviation of the grey levels; none when there was nothing to measure. */
  readonly brightness?: number
  readonly stdDev?: number
  /** In bits. */
  readonly entropy?: number
}

/** About this many pixels are enough to judge a whole photo. */
const SAMPLES = 2048

/** For a photo that somebody took, before it is matched or stored. Never fails. */
export async function evaluateImageQuality({ pictures }: PictureDevice, photo: Blob): Promise<ImageQuality> {
  if (photo.size === 0) return { valid: false, reason: 'File gambar kosong atau tidak dapat dibaca.' }
  const picture = await pictures.open(photo)
  if (!picture) return judgeQuality(await sampleBytes(photo))
  const scale = Math.min(Math.sqrt(SAMPLES / (picture.width * picture.height)), 1)
  const size = {
    width: Math.max(Math.round(picture.width * scale), 1),
    height: Math.max(Math.round(picture.height * scale), 1),
  }
  const grey = pictures.greyLevels(picture, size, 'points')
  picture.close()
  return judgeQuality(grey)
}

/** What is no picture is measured as it is: its bytes count as grey levels. */
async function sampleBytes(photo: Blob): Promise<Float32Array> {
  const bytes = new Uint8Array(await photo.arrayBuffer())
  const step = Math.max(Math.floor(bytes.length / SAMPLES), 1)
  return Float32Array.from(bytes.filter((_, index) => index % step === 0))
}

function judgeQuality(samples: Float32Array): ImageQuality {
  const grey = samples.map(Math.round)
  const { mean: brightness, variance } = spreadOf(grey)
  const stdDev = Math.sqrt(variance)
  const entropy = entropyOf(grey)
  const [light, contrast, detail] = [brightness.toFixed(0), stdDev.toFixed(1), entropy.toFixed(2)]
  console.debug(
    `📷 [ImageQuality] brightness=${brightness.toFixed(1)}, stdDev=${contrast}, entropy=${detail}`,
  )
  const reason =
    brightness < 40
      ? `Foto terlalu gelap (kecerahan: ${light}/255). Pastikan pencahayaan cukup.`
      : brightness > 230
        ? `Foto terlalu terang/overexposed (kecerahan: ${light}/255). Hindari sumber cahaya langsung di belakang.`
        : stdDev < 15
          ? `Foto terlalu buram atau tidak memiliki detail (kontras: ${contrast}). Pegang kamera dengan stabil dan pastikan wajah mengisi frame.`
          : entropy < 4.5
            ? `Foto tidak mengandung cukup detail wajah (entropy: ${detail}). Pastikan wajah menghadap langsung ke kamera.`
            : 'OK'
  return { valid: reason === 'OK', reason, brightness, stdDev, entropy }
}

function entropyOf(grey: Float32Array): number {
  const counts = new Map<number, number>()
  for (const level of grey) counts.set(level, (counts.get(level) ?? 0) + 1)
  return [...counts.values()].reduce((sum, count) => {
    const share = count / grey.length
    return sum - share * Math.log2(share)
  }, 0)
}
