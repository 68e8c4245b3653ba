import { expect, test } from 'vitest'
import { scriptedPictures } from '@/platform/scripted'
import { lightPhotoText } from '.'

test('a photo travels in a record at 640 pixels, and a file that is no picture does not', async () => {
  const pictures = scriptedPictures()
  const text = await lightPhotoText({ pictures }, new Blob(['camera']))
  expect(text).toBe(`data:image/jpeg;base64,${btoa('photo')}`)
  expect(pictures.written).toEqual([{ width: 640, height: 360 }])
  expect(await lightPhotoText({ pictures }, new Blob([]))).toBeNull()
})
