import { Fragment } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { TextEntry } from '../entries'
import { renderInApp } from '../testing'
import { lazyScreen, PageStackView, pageStackProvider } from '.'

beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))

async function openForm() {
  const { container } = await renderInApp(<PageStackView Frame={Fragment} />)
  const stack = container.get(pageStackProvider.notifier)
  void stack.pushContent(<TextEntry label="Catatan" />)
  await userEvent.fill(page.getByLabelText('Catatan'), 'panjang')
  return stack
}

test('a page that fails can be left for the one below, which is as it was', async () => {
  const stack = await openForm()
  const Broken = () => {
    throw new Error('no such student')
  }
  const result = stack.pushContent(<Broken />)
  await page.getByRole('button', { name: 'Tutup' }).click()
  expect(await result).toBeUndefined()
  await expect.element(page.getByLabelText('Catatan')).toHaveValue('panjang')
})

test('a page whose code failed to load appears at the next attempt', async () => {
  const stack = await openForm()
  const load = vi.fn(async () => () => <h1>Siswa</h1>).mockRejectedValueOnce(new TypeError('offline'))
  const Late = lazyScreen(load)
  void stack.pushContent(<Late />)
  await page.getByRole('button', { name: 'Coba Lagi' }).click()
  await expect.element(page.getByRole('heading', { name: 'Siswa' })).toBeVisible()
})
