import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { codeCameraProvider } from '@/core/camera'
import { renderInApp } from '../testing'
import { QrCamera } from '.'

const onCode = vi.fn()

const scanner = (isReading: boolean) => <QrCamera isReading={isReading} onCode={onCode} />

test('codes in view are reported only while reading is on, and the camera stops with the page', async () => {
  const { container, device, show } = await renderInApp(scanner(true))
  device.qr.codes = ['ABSEN-IN']
  await expect.poll(() => onCode.mock.lastCall).toEqual(['ABSEN-IN'])

  await show(scanner(false))
  onCode.mockClear()
  device.qr.codes = ['ABSEN-OUT']
  await container.get(codeCameraProvider.notifier).switchCamera()
  await expect.poll(() => device.camera.opened.map(({ facing }) => facing)).toEqual(['environment', 'user'])
  expect(onCode).not.toHaveBeenCalled()

  await show(null)
  expect(device.camera.isRunning).toBe(false)
})

test('a camera that cannot be opened says so, and is tried again', async () => {
  const { device, show } = await renderInApp(null)
  device.camera.fails = new DOMException('Could not start video source', 'NotReadableError')
  await show(scanner(true))
  await expect
    .element(
      page.getByText(
        'Gagal mengakses kamera: kamera sedang dipakai aplikasi lain. Pastikan izin kamera aktif.',
      ),
    )
    .toBeVisible()
  device.camera.fails = null
  await page.getByRole('button', { name: 'Coba Lagi' }).click()
  await expect.poll(() => device.camera.isRunning).toBe(true)
})
