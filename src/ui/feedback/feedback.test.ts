import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { snackbarsProvider } from '../overlays'
import { showFeedbackSnackBar } from '.'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('two outcomes in quick succession are felt at once and shown one after the other', () => {
  const device = scriptedPlatform()
  const container = createContainer(platformProvider.overrideWith(() => device))
  const shown = () => container.get(snackbarsProvider)?.text
  container.get(snackbarsProvider.notifier).show('Sedang tersinkron')
  showFeedbackSnackBar(container, 'Tersimpan')
  showFeedbackSnackBar(container, 'Gagal menyimpan', { isError: true })

  expect(device.vibration.patterns).toEqual([60, 400])
  const messages = [shown()]
  for (let second = 0; second < 12; second += 4) {
    vi.advanceTimersByTime(4000)
    messages.push(shown())
  }
  expect(messages).toEqual(['Sedang tersinkron', 'Tersimpan', 'Gagal menyimpan', undefined])
})
