import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { TextEntry } from '../entries'
import { useContainer } from '../state'
import { renderInApp } from '../testing'
import { overlaysProvider } from '.'

const pay = vi.fn()

/** Its button lies under the one that the dialog brings. */
function Cashier() {
  const overlays = useContainer().get(overlaysProvider.notifier)
  const ask = () =>
    overlays.dialog(() => (
      <>
        <TextEntry label="Jumlah" autoFocus />
        <button type="button" style={{ height: 300 }} onClick={pay}>
          Bayar
        </button>
      </>
    ))
  return (
    <button type="button" style={{ position: 'fixed', inset: 0 }} onClick={ask}>
      Tagihan
    </button>
  )
}

test('a second tap does not answer what the first one has asked; a key does', async () => {
  await renderInApp(<Cashier />)
  await userEvent.dblClick(page.getByRole('button', { name: 'Tagihan' }))
  await expect.element(page.getByRole('button', { name: 'Bayar' })).toBeVisible()
  expect(pay).not.toHaveBeenCalled()
  await expect.element(page.getByLabelText('Jumlah')).toHaveFocus()
  await userEvent.keyboard('{Tab}{Enter}')
  expect(pay).toHaveBeenCalledOnce()
})
