import { afterEach, beforeEach, expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ResponsiveCardGrid } from '.'

beforeEach(() => page.viewport(1200, 800))
afterEach(() => page.viewport(414, 896))

const card = (index: number) => <div style={{ height: 100 }}>Kartu {index}</div>
const box = (text: string) => page.getByText(text, { exact: true }).element().getBoundingClientRect()

test.each([
  [599, { columns: 1, gap: 8, side: 12 }],
  [600, { columns: 2, gap: 10, side: 16 }],
  [959, { columns: 2, gap: 10, side: 16 }],
  [960, { columns: 3, gap: 12, side: 20 }],
])('at %d wide', async (width, { columns, gap, side }) => {
  await render(
    <div style={{ width, height: 600, position: 'absolute', left: 0, top: 0 }}>
      <ResponsiveCardGrid itemCount={5} itemBuilder={card} scrollable footer="Akhir" />
    </div>,
  )
  const cardWidth = (width - 2 * side - (columns - 1) * gap) / columns
  expect(box('Kartu 0')).toMatchObject({ left: side, top: 12 })
  expect(box('Kartu 4').width).toBeCloseTo(cardWidth, 1)
  expect(box(`Kartu ${columns}`)).toMatchObject({ left: side, top: 12 + 100 + gap })
  expect(box('Akhir').top).toBe(12 + Math.ceil(5 / columns) * (100 + gap))
})

test('a parent without a width of its own leaves the choice to the screen', async () => {
  await render(
    <div style={{ width: 'max-content' }}>
      <ResponsiveCardGrid itemCount={3} itemBuilder={card} scrollable={false} />
    </div>,
  )
  expect(box('Kartu 2').top).toBe(box('Kartu 0').top)
  expect(box('Kartu 0').width).toBeCloseTo((1200 - 24) / 3, 1)
})

test('a long list builds what is near, and keeps its place while its page is covered', async () => {
  const scroller = { current: null as HTMLDivElement | null }
  const list = (hidden: boolean) => (
    <div style={{ width: 400, height: 500, display: hidden ? 'none' : 'block' }}>
      <ResponsiveCardGrid itemCount={1000} itemBuilder={card} scrollable scrollController={scroller} />
    </div>
  )
  const screen = await render(list(false))
  await expect.element(page.getByText('Kartu 8', { exact: true })).toBeInTheDocument()
  expect(document.body.textContent).not.toContain('Kartu 30')

  const element = scroller.current as HTMLDivElement
  element.scrollTop = element.scrollHeight
  await expect.element(page.getByText('Kartu 999')).toBeInTheDocument()
  await expect.element(page.getByText('Kartu 0', { exact: true })).not.toBeInTheDocument()

  const { scrollTop } = element
  await screen.rerender(list(true))
  await new Promise(requestAnimationFrame)
  await screen.rerender(list(false))
  await expect.element(page.getByText('Kartu 999')).toBeVisible()
  // Less than a card: heights that were estimated may still have settled.
  expect(Math.abs(element.scrollTop - scrollTop)).toBeLessThan(100)
})
