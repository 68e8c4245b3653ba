import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { formatYmd, WibTime } from '@/core/time'
import { renderInApp } from '../testing'
import { pickDate, pickDateRange } from '.'

const first = new WibTime(2026, 1, 10)
const last = new WibTime(2026, 3, 4)
const day = (name: string) => page.getByRole('button', { name: `, ${name}` })

test('a range that is chosen already can begin on another day', async () => {
  const { container } = await renderInApp(null)
  const range = pickDateRange(container, {
    first,
    last,
    initial: { from: new WibTime(2026, 2, 1), to: last },
  })
  await day('20 Februari 2026').click()
  await page.getByRole('button', { name: 'bulan berikutnya' }).click()
  await day('4 Maret 2026').click()
  await expect.element(page.getByText('20 Feb 2026 – 4 Mar 2026')).toBeVisible()
  await page.getByRole('button', { name: 'Simpan' }).click()
  const { from, to } = (await range) ?? {}
  expect([from && formatYmd(from), to && formatYmd(to)]).toEqual(['2026-02-20', '2026-03-04'])
})

test('one day is chosen between the first and the last one', async () => {
  const { container } = await renderInApp(null)
  const request = { first, last, title: 'Filter Tanggal', initial: new WibTime(2026, 3, 3, 17, 30) }
  const chosen = pickDate(container, request)
  await expect.element(page.getByRole('dialog', { name: 'Filter Tanggal' })).toBeVisible()
  await expect.element(page.getByText('3 Mar 2026', { exact: true })).toBeVisible()
  await expect.element(day('5 Maret 2026')).toBeDisabled()
  await day('2 Maret 2026').click()
  await page.getByRole('button', { name: 'Simpan' }).click()
  expect(await chosen).toEqual(new WibTime(2026, 3, 2))

  const left = pickDate(container, { ...request, initial: new WibTime(2026, 3, 5) })
  await expect.element(page.getByRole('button', { name: 'Simpan' })).toBeDisabled()
  await page.getByRole('button', { name: 'Batal' }).click()
  expect(await left).toBeUndefined()
})
