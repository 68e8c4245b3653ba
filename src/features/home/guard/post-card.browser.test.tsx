import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '@/ui/testing'
import { PostCard } from './PostCard'
import type { PatrolTarget } from './patrol-scan'

test('with large text a checkpoint stays within the screen', async () => {
  const target: PatrolTarget = {
    postId: 'putri',
    postName: 'Asrama Putri',
    keterangan: 'Periksa pintu.',
    timeRange: '08:00 – 08:59',
  }
  await renderInApp(
    <ul style={{ display: 'grid', width: 156 }}>
      <PostCard target={target} result="open" round="P1" />
    </ul>,
  )
  const card = page.getByRole('listitem').element()
  expect(card.getBoundingClientRect().width).toBe(156)
  expect(card.scrollWidth).toBeLessThanOrEqual(card.clientWidth)
})
