import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { sessionScopeProvider } from '@/core/session/scope'
import { PerSession } from './per-session'
import { renderInApp } from './testing'

function Counter() {
  const [count, setCount] = useState(0)
  return (
    <button type="button" onClick={() => setCount(count + 1)}>
      {count}
    </button>
  )
}

test('a page starts again for another role, and stays as it was during sign-out', async () => {
  const { container } = await renderInApp(
    <PerSession>
      <Counter />
    </PerSession>,
  )
  const session = container.get(sessionScopeProvider.notifier)
  const count = page.getByRole('button')
  session.open('budi', 'satpam')
  await expect.element(count).toHaveTextContent('0')
  await count.click()
  await expect.element(count).toHaveTextContent('1')
  session.open('budi', 'pengurus')
  await expect.element(count).toHaveTextContent('0')
  await count.click()
  session.close()
  await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  await expect.element(count).toHaveTextContent('1')
})
