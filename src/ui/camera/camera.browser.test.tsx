import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { useNotifier, useWatch } from '../state'
import { renderInApp } from '../testing'
import { liveCamera, QrCamera } from '.'

const onCode = vi.fn()

function Scanner({ isReading }: { isReading: boolean }) {
  const [camera] = useState(() => liveCamera('environment'))
  return (
    <>
      <QrCamera of={camera} isReading={isReading} onCode={onCode} />
      <Switches camera={camera} />
    </>
  )
}

function Switches({ camera }: { camera: ReturnType<typeof liveCamera> }) {
  const { isTorchOn } = useWatch(camera)
  const live = useNotifier(camera)
  const style = { position: 'relative' } as const
  return (
    <div style={style}>
      <button type="button" aria-pressed={isTorchOn} onClick={() => live.toggleTorch()}>
        Senter
      </button>
      <button type="button" onClick={() => live.switchCamera()}>
        Ganti
      </button>
    </div>
  )
}

test('codes in view are told while somebody wants them, and the camera ends with the page', async () => {
  const { device, show } = await renderInApp(<Scanner isReading />)
  device.qr.codes = ['ABSEN-IN']
  await expect.poll(() => onCode.mock.lastCall).toEqual(['ABSEN-IN'])

  await show(<Scanner isReading={false} />)
  onCode.mockClear()
  device.qr.codes = ['ABSEN-OUT']
  await page.getByRole('button', { name: 'Senter' }).click()
  await expect.poll(() => device.camera.isTorchOn).toBe(true)
  await page.getByRole('button', { name: 'Ganti' }).click()
  await expect.poll(() => device.camera.opened.map(({ facing }) => facing)).toEqual(['environment', 'user'])
  expect(onCode).not.toHaveBeenCalled()

  await show(null)
  expect(device.camera.isRunning).toBe(false)
})

test('a camera that cannot be opened says so, and is tried again', async () => {
  const { device, show } = await renderInApp(null)
  device.camera.fails = new Error('busy')
  await show(<Scanner isReading />)
  await expect.element(page.getByText('Kamera tidak dapat dibuka')).toBeVisible()
  device.camera.fails = null
  await page.getByRole('button', { name: 'Coba Lagi' }).click()
  await expect.poll(() => device.camera.isRunning).toBe(true)
})
