import { expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { haidHistory } from './haid-school'

test('a record that names no student never brings the history of all of them', async () => {
  const apiGet = vi.fn(async () => [{ siswa_id: 2 }])
  const container = createContainer(
    platformProvider.overrideWith(() => scriptedPlatform()),
    apiClientProvider.overrideWith(() => ({ apiGet }) as never),
  )
  const history = haidHistory('')
  container.sub(history, () => {})
  await vi.waitFor(() => expect(container.get(history).isLoading).toBe(false))
  expect(container.get(history)).toMatchObject({ value: null, failure: expect.any(String) })
  expect(apiGet).not.toHaveBeenCalled()
})
