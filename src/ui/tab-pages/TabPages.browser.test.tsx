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
