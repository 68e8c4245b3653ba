import { expect, test } from 'vitest'
import { base64Of } from '@/core/media'
import type { PictureArea, PictureSize } from '@/platform/pictures'
import { scriptedPictures } from '@/platform/scripted'
import { detectBlur } from './blur'
import { evaluateImageQuality } from './image-quality'
import { cropBiometricSample, normalizePhoto } from './photos'

/** A photo that opens as a picture of this size; `cuts` holds what is taken out of it. */
function photoOf(width: number, height: number, bytes: BlobPart = 'photo') {
  const cuts: (PictureArea | PictureSize)[] = []
  const pictures = Object.assign(scriptedPictures(), {
    open: async () => ({ width, height, close: () => {} }) as ImageBitmap,
    toJpeg: async (_picture: ImageBitmap, size: PictureSize, _quality: number, area?: PictureArea) => {
      cuts.push(area ?? size)
      return new Blob(['cut'])
    },
  })
  return { photo: new Blob([bytes]), device: { pictures }, cuts }
}

test.each<
  [what: string, size: [number, number], box: [number, number, number, number] | null, cut: number[]]
>([
  ['a face', [1000, 800], [400, 200, 600, 420], [363, 164, 275, 275]],
  ['a face at the lower edge', [1000, 800], [400, 700, 600, 900], [375, 550, 250, 250]],
  ['no face', [30, 30], null, [2, 1, 26, 26]],
  ['a face too small to be one', [1000, 500], [10, 10, 30, 300], [250, 0, 500, 500]],
])('the sample of a photo with %s', async (_what, [width, height], box, cut) => {
  const { photo, device, cuts } = photoOf(width, height)
  const [left = 0, top = 0, right = 0, bottom = 0] = box ?? []
  await cropBiometricSample(device, photo, box && { left, top, right, bottom })
  expect(cuts.map(each => Object.values(each))).toEqual([cut])
})

test('a photo of twenty pixels is kept as it is', async () => {
  const { photo, device } = photoOf(20, 20)
  expect(await cropBiometricSample(device, photo, null)).toBe(photo)
})

/** Begins like a JPEG whose camera was held this way. */
const jpeg = (orientation: number) =>
  Uint8Array.from([
    ...[0xff, 0xd8, 0xff, 0xe0, 0, 4, 0, 0, 0xff, 0xe1, 0, 34, 0x45, 0x78, 0x69, 0x66, 0, 0],
    ...[0x49, 0x49, 42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, orientation, 0, 0, 0],
  ])

test('only a photo that is large or lies on its side is written anew', async () => {
  const cutsOf = async (width: number, height: number, bytes?: BlobPart) => {
    const { photo, device, cuts } = photoOf(width, height, bytes)
    const normal = await normalizePhoto(device, photo)
    expect(normal === photo).toBe(cuts.length === 0)
    return cuts
  }
  expect(await cutsOf(4000, 3000)).toEqual([{ width: 640, height: 480 }])
  expect(await cutsOf(600, 400, new Uint8Array(100_000))).toEqual([])
  expect(await cutsOf(600, 400, new Uint8Array(130_000))).toEqual([{ width: 600, height: 400 }])
  expect(await cutsOf(600, 400, jpeg(1))).toEqual([])
  expect(await cutsOf(600, 400, jpeg(6))).toEqual([{ width: 600, height: 400 }])
})

test.each<[reason: RegExp, levels: (index: number) => number]>([
  [/^Foto terlalu gelap \(kecerahan: 0\/255\)/, () => 0],
  [/^Foto terlalu terang\/overexposed \(kecerahan: 240\/255\)/, () => 240],
  [/\(kontras: 0\.0\)/, () => 128],
  [/\(entropy: 1\.00\)/, index => (index % 2 ? 80 : 160)],
  [/^OK$/, index => (index * 7) % 250],
])('a photo is judged: %s', async (reason, levels) => {
  const pictures = Object.assign(scriptedPictures(), { levels })
  const quality = await evaluateImageQuality({ pictures }, new Blob(['photo']))
  expect(quality.reason).toMatch(reason)
  expect(quality.valid).toBe(quality.reason === 'OK')
})

test('bytes that are no picture are measured as they are, and have no sharpness', async () => {
  const pictures = Object.assign(scriptedPictures(), { open: async () => null })
  const noise = new Blob([Uint8Array.from({ length: 10_000 }, (_, index) => (index * 37) % 256)])
  expect(await evaluateImageQuality({ pictures }, noise)).toMatchObject({ valid: true })
  expect(await detectBlur({ pictures }, noise)).toMatchObject({
    isBlurry: true,
    message: 'Format gambar tidak dapat didecode',
  })
})

test('sharpness is measured on the face', async () => {
  const { photo, device } = photoOf(1280, 720)
  const box = { left: 400, top: 100, right: 800, bottom: 500 }
  device.pictures.levels = () => 128
  expect(await detectBlur(device, photo, box)).toMatchObject({
    isBlurry: true,
    message: 'Foto buram atau kamera goyang (skor: 0.0 < 65.0)',
  })
  device.pictures.levels = index => (index % 2 ? 100 : 140)
  expect(await detectBlur(device, photo, box)).toMatchObject({ isBlurry: false })
})

test('a long photo becomes base64 whole', async () => {
  const bytes = Uint8Array.from({ length: 20_000 }, (_, index) => index % 251)
  expect(await base64Of(new Blob([bytes]))).toBe(Buffer.from(bytes).toString('base64'))
})
