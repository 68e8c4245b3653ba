import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platformProvider } from '@/core/device'
import { createContainer } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { snackbarsProvider } from '../overlays'
import { showFeedbackSnackBar, showRefusal } from '.'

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

test('a message about an attempt is replaced by the outcome of the next attempt, and by no other message', () => {
  const container = createContainer(platformProvider.overrideWith(() => scriptedPlatform()))
  const shown = () => container.get(snackbarsProvider)?.text
  showFeedbackSnackBar(container, 'Mungkin sudah tersimpan', { isError: true, about: 'Ani' })
  showFeedbackSnackBar(container, 'Gagal menyimpan', { isError: true, about: 'Budi' })
  expect(shown()).toBe('Mungkin sudah tersimpan')
  showFeedbackSnackBar(container, 'Tersimpan', { about: 'Ani' })
  const messages = [shown()]
  showFeedbackSnackBar(container, 'Tersimpan untuk Budi', { about: 'Budi' })
  messages.push(shown())
  vi.advanceTimersByTime(4000)
  messages.push(shown())
  expect(messages).toEqual(['Gagal menyimpan', 'Tersimpan', 'Tersimpan untuk Budi'])
})

test('whoever has completed a form reads its outcome at once, however often it was refused before', () => {
  const container = createContainer(platformProvider.overrideWith(() => scriptedPlatform()))
  const shown = () => container.get(snackbarsProvider)?.text
  showFeedbackSnackBar(container, 'Ani tersimpan')
  showRefusal(container, 'Isi alasan')
  showRefusal(container, 'Isi alasan')
  vi.advanceTimersByTime(4000)
  expect(shown()).toBe('Isi alasan')
  showFeedbackSnackBar(container, 'Budi tersimpan')
  expect(shown()).toBe('Budi tersimpan')
  vi.advanceTimersByTime(4000)
  expect(shown()).toBeUndefined()
})
