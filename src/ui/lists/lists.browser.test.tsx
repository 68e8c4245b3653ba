/*
 * Checks the list pieces in a real browser, because columns, wrapping and scroll position exist
 * only after layout. The first tests measure where elements stand. The later ones render
 * `ListContent` and `PagingFooter` in each of their states and compare the texts on the page with
 * those expected.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { PullToRefresh } from '../pull-to-refresh'
import { renderInApp } from '../testing'
import { CardList, keysOf, ListCard, ListContent, PagingFooter, ResponsiveCardGrid } from '.'

// The column test changes the viewport, which would otherwise carry over to the tests after it.
afterEach(() => page.viewport(414, 896))

// Each pair lies on the two sides of a breakpoint: 599 and 600, then 959 and 960.
test.each([
  [599, 1],
  [600, 2],
  [959, 2],
  [960, 3],
])('cards on a screen of %d points', async (width, columns) => {
  await page.viewport(width, 800)
  await renderInApp(
    <ResponsiveCardGrid label="Santri">
      {['Ahmad', 'Budi', 'Citra', 'Dewi'].map(name => (
        <ListCard key={name} title={name} />
      ))}
    </ResponsiveCardGrid>,
  )
  const cards = page.getByRole('list', { name: 'Santri' }).getByRole('listitem').elements()
  // Cards in the same row share their top edge, so the tops alone tell the columns.
  const [first, ...others] = cards.map(card => card.getBoundingClientRect().top)
  // The first card with another top begins the second row. With three columns the others are
  // [same, same, lower], so index 2 plus 1 gives 3. Four cards are needed for this: if all stood
  // in one row, the result would be 0.
  expect(others.findIndex(top => top !== first) + 1).toBe(columns)
})

test('a tag stands beside the name, and below it where large text needs the room', async () => {
  const card = (width: number) => (
    <div style={{ width }}>
      <ResponsiveCardGrid>
        <ListCard title="Khadijah Alya" trailing="Kembali" />
      </ResponsiveCardGrid>
    </div>
  )
  const top = (text: string) => page.getByText(text).element().getBoundingClientRect().top
  const { show } = await renderInApp(card(300))
  // At 300 pixels the two tops lie less than 20 pixels apart, so they share a line. At 170 the tag
  // has to start at least 18 pixels lower.
  expect(top('Kembali')).toBeLessThan(top('Khadijah Alya') + 20)
  await show(card(170))
  expect(top('Kembali')).toBeGreaterThanOrEqual(top('Khadijah Alya') + 18)
})

test('newer records above do not move what somebody is reading, even among equal records', async () => {
  const list = (...newer: string[]) => {
    // `index % 39` over 40 entries makes the last one "Penjualan 0" again, so the list holds equal
    // records from the start.
    const sales = [...newer, ...Array.from({ length: 40 }, (_, index) => `Penjualan ${index % 39}`)]
    const keys = keysOf(sales)
    return (
      <div style={{ display: 'flex', height: 300 }}>
        <PullToRefresh onRefresh={async () => {}}>
          <CardList>
            {sales.map((sale, index) => (
              <ListCard key={keys[index]} title={sale} />
            ))}
          </CardList>
        </PullToRefresh>
      </div>
    )
  }
  const { show } = await renderInApp(list())
  // Looked up anew on each call, so that the measurement is of the row now on the page.
  const row = () => page.getByText('Penjualan 20', { exact: true }).element()
  row().scrollIntoView()
  const place = () => Math.round(row().getBoundingClientRect().top)
  const before = place()
  // The added "Penjualan 3" takes the key numbered 1 and the older one becomes number 2.
  // "Penjualan 20" occurs once and keeps its key.
  await show(list('Baru', 'Penjualan 3', 'Baru'))
  expect(page.getByRole('listitem').elements()).toHaveLength(43)
  // Polled, because the scroll position may settle only after the new rows are in.
  await expect.poll(place).toBe(before)
})

const texts = {
  records: 'Ahmad Fauzan',
  none: 'Tidak Ada Data',
  coming: 'Memuat data',
  failed: 'Data Belum Dapat Dimuat',
  stale: 'Data terbaru belum dapat dimuat.',
  retry: 'Coba Lagi',
}
type Shown = keyof typeof texts

// The second try has a failure and is loading at once: without records, loading comes first.
test.each<[string, { count: number; isLoading: boolean; failure: string | boolean }, Shown[]]>([
  ['records', { count: 1, isLoading: false, failure: false }, ['records']],
  ['no records', { count: 0, isLoading: false, failure: false }, ['none']],
  ['a first load', { count: 0, isLoading: true, failure: false }, ['coming']],
  ['a failed load', { count: 0, isLoading: false, failure: 'Server sibuk.' }, ['failed', 'retry']],
  ['a second try', { count: 0, isLoading: true, failure: true }, ['coming']],
  ['a failed refresh', { count: 1, isLoading: false, failure: true }, ['records', 'stale', 'retry']],
])('%s', async (_what, state, shown) => {
  const onRetry = vi.fn()
  await renderInApp(
    <ListContent {...state} onRetry={onRetry} empty={texts.none}>
      <p>{texts.records}</p>
    </ListContent>,
  )
  // The placeholder rows carry their text only as an `aria-label`, so both ways of finding it
  // count. `query` gives null for an absent element instead of throwing.
  const isShown = (text: string) =>
    page
      .getByText(text, { exact: true })
      .or(page.getByLabelText(text, { exact: true }))
      .query() !== null
  const all = Object.keys(texts) as Shown[]
  // Compares the whole set, so a text that should be absent fails the test too. Both sides are
  // sorted because the table lists them in another order than `texts`.
  expect(all.filter(each => isShown(texts[each])).sort()).toEqual(shown.sort())
  if (typeof state.failure === 'string') await expect.element(page.getByText(state.failure)).toBeVisible()
  if (!shown.includes('retry')) return
  await page.getByRole('button', { name: texts.retry }).click()
  expect(onRetry).toHaveBeenCalledOnce()
})

// `textContent` joins the pieces without a space. A total of 0 drops the "dari" part, and loading
// wins over `hasMore: false`.
test.each([
  [{ shownCount: 0, totalCount: 40, hasMore: true, isLoadingMore: true }, ''],
  [
    { shownCount: 15, totalCount: 40, hasMore: true, isLoadingMore: false },
    'Muat Lebih BanyakMenampilkan 15 dari 40 data',
  ],
  [
    { shownCount: 15, totalCount: 0, hasMore: false, isLoadingMore: true },
    'Memuat data selanjutnya...15 data ditampilkan',
  ],
  [
    { shownCount: 40, totalCount: 40, hasMore: false, isLoadingMore: false },
    '✓ Semua data telah ditampilkanMenampilkan 40 dari 40 data',
  ],
])('the footer of %o', async (state, text) => {
  await renderInApp(
    <div data-testid="footer">
      <PagingFooter {...state} onLoadMore={() => {}} />
    </div>,
  )
  expect(page.getByTestId('footer').element().textContent).toBe(text)
})
