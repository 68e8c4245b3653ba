import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { dataSaverProvider, defaultDataSaverSettings } from '@/core/data-saver'
import { platformProvider } from '@/core/device'
import { AvatarCache } from '@/core/media'
import { scriptedPlatform, scriptedPreferences } from '@/platform/scripted'
import { renderInApp } from '../testing'
import { buildPhotoImage, buildStudentPhoto, CachedAvatar, InitialsAvatar, StudentAvatar } from '.'

const server = vi.fn<typeof fetch>()
const picture = (() => {
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = 8
  canvas.getContext('2d')?.fillRect(0, 0, 8, 8)
  return canvas.toDataURL()
})()
const bytes = await (await fetch(picture)).blob()

beforeEach(async () => {
  await new AvatarCache().clearAvatarCache()
  vi.stubGlobal('fetch', server)
  server.mockReset().mockImplementation(async () => new Response(bytes))
})
afterEach(() => vi.unstubAllGlobals())

const images = () => [...document.querySelectorAll('img')]
const shownImages = () => images().filter(image => image.complete && image.naturalWidth > 0).length

test('two avatars of one student cause one download, and show offline afterwards', async () => {
  const twice = (
    <>
      <StudentAvatar photo="uploads/ani.png" initial="A" size={40} />
      <StudentAvatar photo="/api/uploads/ani.png" initial="A" size={88} />
    </>
  )
  const { show } = await renderInApp(twice)
  await expect.poll(shownImages).toBe(2)
  expect(server).toHaveBeenCalledOnce()
  expect(server.mock.lastCall?.[0]).toBe(`${location.origin}/api/uploads/ani.png`)

  await show(null)
  server.mockRejectedValue(new TypeError('offline'))
  await renderInApp(twice)
  await expect.poll(shownImages).toBe(2)
})

test.each([
  ['a damaged picture', 'data:image/png;base64,AAAA', 0],
  ['a photo that the server does not have', 'uploads/none.png', 1],
  ['no photo', '', 0],
])('%s leaves the initial', async (_what, photo, requests) => {
  server.mockImplementation(async () => new Response('tidak ada', { status: 404 }))
  await renderInApp(<StudentAvatar photo={photo} initial="A" size={40} />)
  await expect.poll(() => server.mock.calls.length).toBe(requests)
  await expect.poll(() => images().length).toBe(0)
  await expect.element(page.getByText('A', { exact: true })).toBeVisible()
})

test('with the data saver a scan screen loads no photo, until it is switched off', async () => {
  const avatar = <CachedAvatar source="uploads/ani.png" placeholder="A" obeysDataSaver />
  const preferences = scriptedPreferences({ data_saver_load_avatars_on_scan: false })
  const device = scriptedPlatform({ preferences })
  const { container } = await renderInApp(avatar, {
    overrides: [platformProvider.overrideWith(() => device)],
  })
  await expect.element(page.getByText('A')).toBeVisible()
  await expect.poll(() => container.get(dataSaverProvider).loadAvatarsOnScan).toBe(false)
  expect(server).not.toHaveBeenCalled()
  await container.get(dataSaverProvider.notifier).updateDataSaverSettings(defaultDataSaverSettings)
  await expect.poll(shownImages).toBe(1)
})

test('the signed-in person has a letter or a figure, and a photo beside the API', async () => {
  const avatar = (name: string, photoUrl?: string) => (
    <InitialsAvatar name={name} photoUrl={photoUrl} size={52} color="#105647" />
  )
  const { show } = await renderInApp(avatar(' budi '))
  await expect.element(page.getByText('B', { exact: true })).toBeVisible()
  await show(avatar('240001'))
  await expect.element(page.getByTestId('PersonIcon')).toBeVisible()
  await show(avatar('budi', 'uploads/budi.png'))
  await expect.poll(shownImages).toBe(1)
  expect(server.mock.lastCall?.[0]).toBe(`${location.origin}/uploads/budi.png`)
})

test('what the builders show for each kind of text', async () => {
  expect(buildPhotoImage('', 'A')).toBeNull()
  expect(buildPhotoImage('data:image/png;base64,%', 'A')).toBeNull()
  const { show } = await renderInApp(buildPhotoImage('uploads/ani.png', 'A'))
  await expect.poll(shownImages).toBe(1)
  await show(buildStudentPhoto('uploads/ani.png'))
  await expect.element(page.getByTestId('PersonIcon')).toBeVisible()
  await show(buildStudentPhoto(picture))
  await expect.poll(shownImages).toBe(1)
})

test('a photo of another host is shown even if that host does not let it be read and stored', async () => {
  server.mockRejectedValue(new TypeError('refused'))
  const elsewhere = `${location.origin.replace('localhost', '127.0.0.1')}/logos/icon-192.png`
  await renderInApp(<CachedAvatar source={elsewhere} placeholder="A" />)
  await expect.poll(shownImages).toBe(1)
  expect(images()[0]?.src).toBe(elsewhere)
})
