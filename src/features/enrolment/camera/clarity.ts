import { type BlurDetectionResult, detectBlur, evaluateImageQuality } from '@/core/faces'
import type { Platform } from '@/platform'
import type { FaceBox } from '@/platform/faces'

/** Whether a photo is good enough to recognise somebody by it for years. */
export interface ImageClarityEvaluation {
  /** From 0 to 100, with one decimal. */
  readonly percentage: number
  readonly isBlurry: boolean
  readonly blurScore: number
  /** Mean and standard deviation of the grey levels. */
  readonly brightness: number
  readonly contrast: number
  readonly rating: string
  readonly ratingColor: string
  /** What lowered the score. */
  readonly issues: readonly string[]
}

export const LEAST_CLARITY = 65
export const isTooDark = ({ brightness }: Pick<ImageClarityEvaluation, 'brightness'>) => brightness < 70
export const isTooBright = ({ brightness }: Pick<ImageClarityEvaluation, 'brightness'>) => brightness > 210

export const isClearEnough = (clarity: ImageClarityEvaluation) =>
  clarity.percentage >= LEAST_CLARITY && !clarity.isBlurry && !isTooDark(clarity) && !isTooBright(clarity)

/** The gate for every photo that enrolment stores. Never fails. */
export async function evaluateEnrollmentPhoto(
  device: Pick<Platform, 'pictures'>,
  photo: Blob,
  faceBox: FaceBox | null = null,
): Promise<ImageClarityEvaluation> {
  if (photo.size === 0) {
    const issues = ['File gambar tidak terbaca atau kosong']
    const nothing = { percentage: 0, isBlurry: true, blurScore: 0, brightness: 0, contrast: 0 }
    return { ...nothing, rating: 'File Gambar Kosong', ratingColor: '#EF4444', issues }
  }
  const { brightness = 128, stdDev = 25 } = await evaluateImageQuality(device, photo)
  return judgeClarity(brightness, stdDev, await detectBlur(device, photo, faceBox))
}

export function judgeClarity(
  brightness: number,
  contrast: number,
  { isBlurry, score }: Pick<BlurDetectionResult, 'isBlurry' | 'score'>,
): ImageClarityEvaluation {
  const [light, lightIssue] = judgeLight(brightness)
  const issues = lightIssue ? [lightIssue] : []
  if (contrast < 15) issues.push('Kontras terlalu rendah (wajah kurang bertekstur)')
  let total = 0.6 * sharpnessShare(score) + 0.2 * light + 0.2 * contrastShare(contrast)
  if (isBlurry) {
    issues.unshift(`Kamera goyang atau fokus buram (skor: ${score.toFixed(0)} < 65.0)`)
    total = Math.min(total, 55)
  }
  if (isTooDark({ brightness }) || isTooBright({ brightness })) total = Math.min(total, 58)
  const percentage = Number(total.toFixed(1))
  const [rating, ratingColor] = rate(percentage)
  return { percentage, isBlurry, blurScore: score, brightness, contrast, rating, ratingColor, issues }
}

function sharpnessShare(score: number): number {
  if (score >= 120) return 100
  return score <= 20 ? Math.max(score, 0) : 20 + ((score - 20) / 100) * 80
}

function judgeLight(brightness: number): [share: number, issue?: string] {
  const shown = `kecerahan: ${brightness.toFixed(0)}/255`
  if (brightness < 40) return [(brightness / 40) * 20, `Foto terlalu gelap (${shown}, min 70)`]
  if (brightness < 70) return [20 + ((brightness - 40) / 30) * 60, `Pencahayaan kurang (${shown}, min 70)`]
  if (brightness <= 185) return [100]
  if (brightness <= 210) return [100 - ((brightness - 185) / 25) * 35, `Pencahayaan agak silau (${shown})`]
  return [
    Math.max(0, 100 - ((brightness - 210) / 45) * 80),
    `Foto terlalu silau/backlight (${shown}, max 185)`,
  ]
}

function contrastShare(contrast: number): number {
  if (contrast >= 30) return 100
  return contrast < 15 ? (contrast / 15) * 40 : 40 + ((contrast - 15) / 15) * 60
}

function rate(percentage: number): [rating: string, colour: string] {
  if (percentage >= 80) return ['Sangat Tajam & Jelas', '#00E676']
  if (percentage >= LEAST_CLARITY) return ['Cukup Jelas & Stabil', '#A3E635']
  return percentage >= 50 ? ['Kurang Tajam / Agak Buram', '#F59E0B'] : ['Buram / Kamera Goyang', '#EF4444']
}
