import { useState } from 'react'
import { flushSync } from 'react-dom'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { apiClientProvider } from '@/core/api/client'
import { useContainer } from '@/ui/state'
import { renderInApp } from '@/ui/testing'
import { KunjunganWaliNotifier } from '../visit-desk'
import { VisitHistoryTab } from './VisitHistoryTab'

test('the second tap on "Selesai Kunjungan" does not call the student again', async () => {
  let end = () => {}
  function Tab() {
    const container = useContainer()
    const [desk] = useState(() => new KunjunganWaliNotifier(container))
    end = () => {
      const { stateAtom, state } = desk.history
      const value = state.value?.map(visit => ({ ...visit, exitTime: '2026-03-03T02:00:00Z' })) ?? null
      container.set(stateAtom, { ...state, value })
    }
    return <VisitHistoryTab desk={desk} />
  }
  await renderInApp(<Tab />, {
    overrides: [
      apiClientProvider.overrideWith(() => ({ apiGet: async () => ({ data: [{ id: 'v1' }] }) }) as never),
    ],
  })
  const call = page.getByRole('button', { name: 'Panggil Ulang' })
  const takesTaps = () => getComputedStyle(call.element()).pointerEvents !== 'none'
  await vi.waitFor(() => expect(takesTaps()).toBe(true))
  flushSync(end)
  expect(takesTaps()).toBe(false)
  await vi.waitFor(() => expect(takesTaps()).toBe(true))
})
