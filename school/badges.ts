import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

/** A badge that was found in a photo. */
interface Badge {
  readonly studentId: string
  /** Left, top, right and bottom of the face above it, in pixels. */
  readonly bbox: readonly number[]
}

let isReady = false

/**
 * Stands in for a real face service: it reads a QR code with the student's id, worn below the chin and about a third
 * as wide as the face.
 */
export async function readBadges(photoBase64: string): Promise<Badge[]> {
  if (!isReady) useOwnProgram()
  const codes = await readBarcodes(Buffer.from(photoBase64, 'base64'), { formats: ['QRCode'] })
  const readable = codes.filter(({ isValid }) => isValid)
  return readable.map(({ text, position: { topLeft, topRight } }) => {
    const width = topRight.x - topLeft.x
    const middle = (topLeft.x + topRight.x) / 2
    const [left, right] = [middle - 1.5 * width, middle + 1.5 * width]
    return { studentId: text, bbox: [left, topLeft.y - 4 * width, right, topLeft.y - width] }
  })
}

/** Otherwise the library would fetch its program from a public server. */
function useOwnProgram(): void {
  const program = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm')
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(readFileSync(program)).buffer } })
  isReady = true
}
