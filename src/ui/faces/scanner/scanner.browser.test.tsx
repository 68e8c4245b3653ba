import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { createLocalDatabase, localDatabaseProvider } from '@/core/database'
import { scriptedFace } from '@/platform/faces'
import { renderInApp } from '../../testing'
import { FaceScan, FaceScanner } from '.'

test('the card tells what to do, and rests when it is paused', async () => {
  const database = createLocalDatabase(`test-${crypto.randomUUID()}`)
  await database.open()
  const { container, device, show } = await renderInApp(null, {
    overrides: [localDatabaseProvider.overrideWith(() => database)],
  })
  device.faceEngine.faces = [scriptedFace(1, { roll: 40 })]
  const scan = new FaceScan(container, { onFaceResult: () => {} })
  await show(<FaceScanner scan={scan} />)
  await expect.element(page.getByText('Tegakkan kepala (miring ke kiri)')).toBeVisible()

  await page.getByRole('button', { name: 'Jeda Auto-Scan' }).click()
  await expect.element(page.getByText('DIJEDA')).toBeVisible()
  device.faceEngine.faces = [scriptedFace(1, { roll: -40 })]
  await page.getByRole('button', { name: 'Lanjutkan Auto-Scan' }).click()
  await expect.element(page.getByText('Tegakkan kepala (miring ke kanan)')).toBeVisible()

  await show(null)
  expect(device.camera.isRunning).toBe(false)
  database.close()
})
