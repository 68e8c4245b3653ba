import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { apiClientProvider } from '@/core/api/client'
import { renderInApp } from '@/ui/testing'
import { RiwayatTransaksiKasirScreen } from './RiwayatTransaksiKasirScreen'

test("a month of a canteen's sales is drawn as somebody scrolls, down to the oldest", async () => {
  const sales = Array.from({ length: 120 }, (_, index) => ({ transactionNumber: `POS-${index + 1}.` }))
  await renderInApp(<RiwayatTransaksiKasirScreen />, {
    overrides: [apiClientProvider.overrideWith(() => ({ apiGet: async () => sales }) as never)],
  })
  const cards = page.getByRole('list', { name: 'Transaksi' }).getByRole('listitem')
  await expect.element(page.getByText('POS-1.')).toBeVisible()
  expect(cards.elements().length).toBeLessThan(120)
  await expect
    .poll(() => {
      cards.last().element().scrollIntoView()
      return cards.elements().length
    })
    .toBe(120)
  await expect.element(page.getByText('POS-120.')).toBeVisible()
})
