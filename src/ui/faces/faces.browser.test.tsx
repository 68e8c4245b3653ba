import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { noFacePose } from '@/core/faces'
import { renderInApp } from '../testing'
import { FaceCameraView, FaceGuideAnimation, guideColour, OvalCutout } from '.'

const look = { evaluation: noFacePose, progress: 0, capturing: false }

const ovals = {
  guide: <FaceGuideAnimation {...look} />,
  cutout: <OvalCutout color="red" />,
  raised: <OvalCutout color="red" raised />,
}

test.each([
  ['guide', 400, 800, [312, 405.6], [200, 304]],
  ['guide', 1000, 600, [264, 343.2], [500, 228]],
  ['cutout', 400, 800, [200, 260], [200, 394]],
  ['raised', 400, 800, [200, 260], [200, 304]],
] as const)(
  'the oval of the %s has its place on %i × %i pixels',
  async (name, width, height, size, middle) => {
    await renderInApp(
      <div data-testid="area" style={{ position: 'fixed', left: 0, top: 0, width, height }}>
        {ovals[name]}
      </div>,
    )
    const oval = page.getByTestId('area').element().querySelector('[aria-hidden]')
    const box = oval?.getBoundingClientRect() ?? new DOMRect()
    expect([box.width, box.height]).toEqual(size.map(each => expect.closeTo(each, 1)))
    expect([box.x + box.width / 2, box.y + box.height / 2]).toEqual(
      middle.map(each => expect.closeTo(each, 1)),
    )
  },
)

test('the colour says at once how the face is held', () => {
  const colour = (status: 'perfect' | 'tooFar' | 'eyesClosed', isPerfect = false, capturing = false) =>
    guideColour({ ...noFacePose, status, isPerfect }, capturing)
  expect(colour('tooFar')).toBe('#F59E0B')
  expect(colour('eyesClosed')).toBe('#EF4444')
  expect(colour('tooFar', true)).toBe('#00E676')
  expect(colour('perfect', true, true)).toBe('#38BDF8')
})

test('the camera view says what is missing, and tries again', async () => {
  const { device, show } = await renderInApp(null)
  device.camera.fails = new DOMException('Permission denied', 'NotAllowedError')
  device.faceEngine.isOpen = false
  device.faceEngine.fails = new Error('offline')
  await show(<FaceCameraView>Bingkai</FaceCameraView>)
  const again = page.getByRole('button', { name: 'Coba Lagi' })
  await expect
    .element(page.getByText('Gagal mengakses kamera: kamera belum diizinkan. Pastikan izin kamera aktif.'))
    .toBeVisible()

  device.camera.fails = null
  await again.click()
  await expect.element(page.getByText('Bingkai')).toBeVisible()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Sensor wajah belum dapat disiapkan')
  device.faceEngine.fails = null
  await again.click()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()

  await show(null)
  await expect.poll(() => device.camera.isRunning).toBe(false)
})
