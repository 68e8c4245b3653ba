import { useState } from 'react'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '../testing'
import { TabPages } from './TabPages'

const pages = ['satu', 'dua', 'tiga'].map(tab => ({ tab, label: tab, icon: <i />, content: `Isi ${tab}` }))

function Pages({ isHidden = false }) {
  const [tab, setTab] = useState('dua')
  return (
    <div hidden={isHidden}>
      <TabPages pages={pages} tab={tab} onTab={setTab} />
    </div>
  )
}

const tab = (name: string) => page.getByRole('tab', { name })
const area = () => page.getByText('Isi satu').element().parentElement as HTMLElement
const isSeen = (index: number) => expect.poll(() => area().scrollLeft).toBe(index * area().clientWidth)

test('a page is reached by its tab or by swiping, and is still there when one comes back', async () => {
  const { show } = await renderInApp(<Pages />)
  await isSeen(1)
  await tab('tiga').click()
  await isSeen(2)
  area().scrollLeft = area().clientWidth * 0.4
  await expect.element(tab('satu')).toHaveAttribute('aria-selected', 'true')
  await tab('tiga').click()
  await show(<Pages isHidden />)
  await show(<Pages />)
  await isSeen(2)
  await expect.element(tab('tiga')).toHaveAttribute('aria-selected', 'true')
})

test('when two tabs are tapped in quick succession, the second one stays', async () => {
  await renderInApp(<Pages />)
  await isSeen(1)
  const [first, second] = ['tiga', 'satu'].map(name => tab(name).element() as HTMLElement)
  const passed = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))
  // The area reports where it stands a moment later, with the next frame.
  for (const pause of [0, 8, 14, 20, 30]) {
    first?.click()
    await passed(pause)
    second?.click()
    await passed(100)
    expect(second?.ariaSelected, `after ${pause} ms`).toBe('true')
  }
})

test('where large text makes the screen scroll, a tab brings its page into view', async () => {
  await renderInApp(
    <div
      data-testid="screen"
      style={{ display: 'flex', flexDirection: 'column', height: 300, overflow: 'auto' }}
    >
      <h1 style={{ flex: 'none', height: 250 }}>Judul</h1>
      <Pages />
    </div>,
  )
  const screen = page.getByTestId('screen').element()
  await tab('tiga').click()
  await expect.poll(() => screen.scrollTop).toBeGreaterThan(200)
  await isSeen(2)
})
