import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { renderInApp } from '../testing'
import { ListContent, PagingFooter } from '.'

const texts = {
  records: 'Ahmad Fauzan',
  none: 'Tidak Ada Data',
  coming: 'Memuat data',
  failed: 'Data Belum Dapat Dimuat',
  stale: 'Data terbaru belum dapat dimuat.',
  retry: 'Coba Lagi',
}
type Shown = keyof typeof texts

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
  const isShown = (text: string) =>
    page
      .getByText(text, { exact: true })
      .or(page.getByLabelText(text, { exact: true }))
      .query() !== null
  const all = Object.keys(texts) as Shown[]
  expect(all.filter(each => isShown(texts[each])).sort()).toEqual(shown.sort())
  if (typeof state.failure === 'string') await expect.element(page.getByText(state.failure)).toBeVisible()
  if (!shown.includes('retry')) return
  await page.getByRole('button', { name: texts.retry }).click()
  expect(onRetry).toHaveBeenCalledOnce()
})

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
