import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '@/ui/testing'
import { ScreenTimeCard } from './ScreenTimeCard'

test('a guard who has reached the limit is told so', async () => {
  const card = (activeSeconds: number) => (
    <ScreenTimeCard activeSeconds={activeSeconds} limitSeconds={5400} isRunning />
  )
  const { show } = await renderInApp(card(5399))
  await expect.element(page.getByText('NORMAL')).toBeVisible()
  await expect.element(page.getByText('1 jam 29 menit')).toBeVisible()
  await show(card(5400))
  await expect.element(page.getByText('MELEBIHI BATAS')).toBeVisible()
})
