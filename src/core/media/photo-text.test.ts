import { expect, test } from 'vitest'
import { readPhotoText, resolveMediaUrl } from '.'

const base = 'https://sekolah.id/api'

test.each([
  [null, null],
  ['  ', null],
  ['uploads/a.jpg', `${base}/uploads/a.jpg`],
  [' /api/uploads/a.jpg ', `${base}/uploads/a.jpg`],
  ['HTTPS://foto.id/a.jpg', 'HTTPS://foto.id/a.jpg'],
  ['data:image/png;base64,AA==', 'data:image/png;base64,AA=='],
  ['http://localhost:4000/uploads/a.jpg', `${base}/uploads/a.jpg`],
  ['http://127.0.0.1:4000', null],
  ['http://localhost:40001/a.jpg', 'http://localhost:40001/a.jpg'],
])('%j lies at %j', (text, url) => {
  expect(resolveMediaUrl(text, `${base}/`)).toBe(url)
})

test('without a base the path lies under the configured API', () => {
  expect(resolveMediaUrl('/api/uploads/a.jpg')).toMatch(/^https?:\/\/[^/]+\/api\/uploads\/a\.jpg$/)
})

const letters = 'AbC9'.repeat(40)

test.each([
  ['a data URI', 'data:image/png;base64,iVBO', 'data:image/png;base64,iVBO'],
  [
    'one with its header twice',
    'data:image/png;base64,data:image/png;base64,iVBO',
    'data:image/png;base64,iVBO',
  ],
  ['bare base64', letters, `data:image/jpeg;base64,${letters}`],
  [
    'a bare JPEG, which begins like a path',
    `/9j/4AA/${letters}`,
    `data:image/jpeg;base64,/9j/4AA/${letters}`,
  ],
])('%s is a picture', (_what, text, dataUri) => {
  expect(readPhotoText(text)).toEqual({ kind: 'picture', dataUri })
})

test.each([
  ['data:image/png;base64,%%%', undefined],
  [`${letters}.jpg`, undefined],
  [`uploads/${letters}`, 'path'],
  [`/9j/${letters}.jpg`, 'path'],
  ['HTTPS://foto.id/a.jpg', 'address'],
])('%s is %s', (text, kind) => {
  expect(readPhotoText(text)?.kind).toBe(kind)
})
