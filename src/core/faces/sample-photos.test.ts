import { expect, test, vi } from 'vitest'
import { loadSamplePhotoBytes } from './sample-photos'

const apiGet = vi.fn(async () => new Blob(['photo']))
const api = { apiGet, baseUrl: 'https://school.example:8443/api/', initFuture: Promise.resolve() }
const root = 'https://school.example:8443'

test.each([
  [' uploads/1.jpg ', `${root}/uploads/1.jpg`],
  ['/uploads/1.jpg', `${root}/uploads/1.jpg`],
  ['/api/uploads/1.jpg', `${root}/api/uploads/1.jpg`],
  ['https://photos.example/1.jpg', 'https://photos.example/1.jpg'],
])('the photo %j lies at %s', async (photo, address) => {
  expect(await (await loadSamplePhotoBytes(photo, api))?.text()).toBe('photo')
  expect(apiGet).toHaveBeenLastCalledWith(address, { responseType: 'bytes' })
})

test.each([
  [`data:image/png;base64,${btoa('ani')}`, 'ani'],
  [btoa('ani'), 'ani'],
  ['', undefined],
  ['damaged!', undefined],
])('the photo %j is the picture itself', async (photo, bytes) => {
  expect(await (await loadSamplePhotoBytes(photo, api))?.text()).toBe(bytes)
})

test('a photo that cannot be fetched counts as none', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  apiGet.mockRejectedValueOnce(new Error('404'))
  expect(await loadSamplePhotoBytes('/uploads/1.jpg', api)).toBeNull()
})
