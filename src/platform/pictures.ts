import { scriptedPicture } from './camera'

/** A part of a picture, in its pixels. */
export interface PictureArea {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

export interface PictureSize {
  readonly width: number
  readonly height: number
}

/** Reads, cuts and writes pictures. */
export interface Pictures {
  /** Upright, whichever way the camera was held; none when the bytes are no picture. Close it after use. */
  open(photo: Blob): Promise<ImageBitmap | null>
  /** For work that goes on after the original is closed. Close the copy after use, too. */
  copy(picture: ImageBitmap): Promise<ImageBitmap>
  /** The area, the whole picture unless one is given, brought to exactly this size. */
  toJpeg(picture: ImageBitmap, size: PictureSize, quality: number, area?: PictureArea): Promise<Blob>
  /**
   * How bright each pixel is, from 0 to 255, row by row. "points" takes single pixels where the picture is larger
   * than `size`, "linear" blends neighbours.
   */
  greyLevels(
    picture: ImageBitmap,
    size: PictureSize,
    scaling: 'points' | 'linear',
    area?: PictureArea,
  ): Float32Array
}

export function browserPictures(): Pictures {
  let measured: OffscreenCanvas | undefined
  return {
    open: photo => createImageBitmap(photo).catch(() => null),
    copy: picture => createImageBitmap(picture),
    async toJpeg(picture, size, quality, area) {
      const canvas = new OffscreenCanvas(size.width, size.height)
      draw(canvas, picture, 'high', area)
      return canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
    },
    greyLevels(picture, { width, height }, scaling, area) {
      // Reused, because creating a canvas takes longer than drawing the picture.
      measured ??= new OffscreenCanvas(width, height)
      if (measured.width !== width || measured.height !== height) Object.assign(measured, { width, height })
      const brush = draw(measured, picture, scaling === 'linear' ? 'low' : null, area)
      const { data } = brush.getImageData(0, 0, width, height)
      const levels = new Float32Array(width * height)
      for (let index = 0, from = 0; index < levels.length; from += 4) {
        levels[index++] =
          0.299 * (data[from] as number) +
          0.587 * (data[from + 1] as number) +
          0.114 * (data[from + 2] as number)
      }
      return levels
    },
  }
}

function draw(
  canvas: OffscreenCanvas,
  picture: ImageBitmap,
  smoothing: ImageSmoothingQuality | null,
  area: PictureArea = { x: 0, y: 0, width: picture.width, height: picture.height },
): OffscreenCanvasRenderingContext2D {
  const brush = canvas.getContext('2d', { willReadFrequently: true }) as OffscreenCanvasRenderingContext2D
  brush.globalCompositeOperation = 'copy'
  brush.imageSmoothingEnabled = smoothing !== null
  if (smoothing) brush.imageSmoothingQuality = smoothing
  brush.drawImage(picture, area.x, area.y, area.width, area.height, 0, 0, canvas.width, canvas.height)
  return brush
}

/**
 * Every photo opens as a 1280 × 720 picture that is bright and sharp, unless `levels` says otherwise. Each JPEG
 * that is written is `photo`; `written` holds the sizes.
 */
export function scriptedPictures() {
  const pictures = {
    photo: new Blob(['photo'], { type: 'image/jpeg' }),
    levels: ((index: number) => (index % 3) * 60 + 60) as (index: number) => number,
    written: [] as PictureSize[],
    open: async (photo: Blob): Promise<ImageBitmap | null> => (photo.size > 0 ? scriptedPicture() : null),
    copy: async (picture: ImageBitmap) => scriptedPicture(picture.width, picture.height),
    async toJpeg(_picture: ImageBitmap, size: PictureSize) {
      pictures.written.push(size)
      return pictures.photo
    },
    greyLevels: (_picture: ImageBitmap, { width, height }: PictureSize) =>
      Float32Array.from({ length: width * height }, (_, index) => pictures.levels(index)),
  }
  return pictures
}
