import { expect, test } from 'vitest'
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer'
import writer from 'zxing-wasm/writer/zxing_writer.wasm?url'
import { browserQr } from './qr'

test('reads the code of a checkpoint that is held askew, and nothing where there is none', async () => {
  prepareZXingModule({ overrides: { locateFile: () => writer } })
  const { image } = await writeBarcode('pos-1|Gerbang Utama', { format: 'QRCode', scale: 6 })
  const frame = new OffscreenCanvas(1280, 720)
  const picture = frame.getContext('2d') as OffscreenCanvasRenderingContext2D
  picture.fillStyle = '#999'
  picture.fillRect(0, 0, frame.width, frame.height)
  const reader = browserQr()
  expect(await reader.read(frame.transferToImageBitmap())).toEqual([])

  picture.fillRect(0, 0, frame.width, frame.height)
  picture.translate(640, 300)
  picture.rotate(0.4)
  picture.drawImage(await createImageBitmap(image as Blob), -130, -130, 260, 260)
  expect(await reader.read(frame.transferToImageBitmap())).toEqual(['pos-1|Gerbang Utama'])
})
