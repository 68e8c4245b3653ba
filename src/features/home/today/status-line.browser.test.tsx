import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '@/ui/testing'
import { StatusLine } from './StatusLine'
import type { StatusChip } from './status-chips'

test('the status of a child with a long name is visible as a whole', async () => {
  const childChips = ['Hadir', '0 Izin Pending'].map(
    (text): StatusChip => ({ label: `Muhammad Ali Akbar: ${text}`, tone: 'good' }),
  )
  const told = { role: 'wali_santri', childChips }
  await renderInApp(
    <div style={{ width: 336 }}>
      <StatusLine {...told} />
    </div>,
  )
  const { scrollWidth, clientWidth } = page.getByRole('list', { name: 'Status hari ini' }).element()
  expect(scrollWidth).toBe(clientWidth)
})
