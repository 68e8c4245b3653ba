import { expect, test } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { showFeedbackSnackBar } from '@/ui/feedback'
import { snackbarsProvider } from '@/ui/overlays'
import { haid } from './haid'

test('why an excuse cannot be extended stays to be read when a change of another one ends', async () => {
  const container = createContainer(platformProvider.overrideWith(() => scriptedPlatform()))
  const record = { id: 'aisyah', start: '2026-01-01', end: '2026-01-07' } as never
  expect(await haid.chooseExtension(container, record)).toBeUndefined()
  showFeedbackSnackBar(container, 'Selesai', { about: 'fatimah' })
  expect(container.get(snackbarsProvider)?.text).toMatch(/^Sudah lewat 15 hari/)
})
