import { type PictureDevice, sharpnessOf, spreadOf } from './grey-levels'

export interface FrameLightingCheck {
  readonly lightingOk: boolean
  readonly isBlurry: boolean
  /** Why the frame is no use, or "OK". */
  readonly message: string
}

/** A cheap check of every camera frame, before the expensive ones. */
export function checkFrameLighting({ pictures }: PictureDevice, frame: ImageBitmap): FrameLightingCheck {
  if (frame.width < 32 || frame.height < 32) {
    return { lightingOk: false, isBlurry: true, message: 'Frame kamera tidak lengkap' }
  }
  // Every second pixel tells enough, and is read four times as fast.
  const [width, height] = [Math.floor(frame.width / 2), Math.floor(frame.height / 2)]
  const grey = pictures.greyLevels(frame, { width, height }, 'points')
  const mean = spreadOf(grey).mean
  const poor = (what: string) => ({
    lightingOk: false,
    isBlurry: false,
    message: `${what} (${mean.toFixed(0)}/255)`,
  })
  if (mean < 35) return poor('Pencahayaan terlalu gelap')
  if (mean > 235) return poor('Cahaya terlalu silau')
  const middle = { x: width / 4, y: height / 4, width: width / 2, height: height / 2 }
  const isBlurry = sharpnessOf(grey, width, height, middle) < 25
  return {
    lightingOk: true,
    isBlurry,
    message: isBlurry ? 'Kamera goyang/buram, harap tahan stabil' : 'OK',
  }
}
