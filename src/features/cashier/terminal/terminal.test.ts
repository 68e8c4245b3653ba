import { afterEach, expect, test, vi } from 'vitest'
import { apiClientProvider } from '@/core/api/client'
import { ApiException } from '@/core/api/contract'
import { platformProvider } from '@/core/device'
import { authNotifierProvider } from '@/core/session/auth'
import { createContainer, Notifier } from '@/core/state'
import { scriptedPlatform } from '@/platform/scripted'
import { overlaysProvider, snackbarsProvider } from '@/ui/overlays'
import { browserHistoryProvider } from '@/ui/pages/page-stack'
import { builtInCatalogue, type KatalogItem } from './catalogue'
import { KasirPosTerminal } from './terminal'

const [rice] = builtInCatalogue as [KatalogItem]
const merchants = [
  { id: 'kantin', merchantName: 'Kantin' },
  { id: 'koperasi', merchantName: 'Koperasi', merchantCategory: 'koperasi' },
]
const shift = { id: 's1', cashierName: 'Sri', openingCash: 50_000, salesAmount: 0 }

class Still<S> extends Notifier<S> {}

let leave = () => {}
afterEach(() => leave())

type Answers = Record<string, unknown>

/** A visit of the terminal. Functions among the answers are asked each time; an error is thrown. */
async function openTerminal(changes: Answers = {}) {
  const answers: Answers = {
    merchants,
    'merchant-shifts/active/kantin': shift,
    'merchant-shifts/active/koperasi': {},
    'merchants/kantin/transactions': [{ shiftId: 's1', debit: 5_000 }],
    'merchants/kantin': { ...merchants[0], balance: 9_000 },
    'pos/verify-rfid': { found: true },
    'pos/payment': { success: true },
    ...changes,
  }
  const sent: [path: string, body: unknown][] = []
  const answer = async (path: string) => {
    const reply = answers[path]
    const value = typeof reply === 'function' ? await reply() : reply
    if (value instanceof Error) throw value
    return value ?? null
  }
  const apiPost = (path: string, body: unknown) => {
    sent.push([path, body])
    return answer(path)
  }
  const container = createContainer(
    platformProvider.overrideWith(() => scriptedPlatform()),
    apiClientProvider.overrideWith(() => ({ apiGet: answer, apiPost }) as never),
    authNotifierProvider.notifier.overrideWith(
      (_watch, own) => new Still(own, { user: { name: 'Sri' } }) as never,
    ),
    browserHistoryProvider.overrideWith(() => ({ push() {}, replace() {}, back() {}, onArrive() {} })),
  )
  const terminal = new KasirPosTerminal(container)
  leave = container.sub(terminal.stateAtom, () => {})
  const reaches = (stage: string) => vi.waitFor(() => expect(terminal.state.activeShift.stage).toBe(stage))
  /** Presses what closes the dialog on top. */
  const answerDialog = async (result: unknown) => {
    await vi.waitFor(() => expect(container.get(overlaysProvider).at(-1)?.open).toBe(true))
    container.get(overlaysProvider).at(-1)?.close(result)
  }
  return { container, terminal, answers, sent, reaches, answerDialog }
}
const lost = () => new ApiException('Waktu habis.')

test('an answer about a merchant that is no longer chosen changes nothing', async () => {
  let arrive = (_shift: unknown) => {}
  const late = new Promise(resolve => {
    arrive = resolve
  })
  const { terminal, reaches } = await openTerminal({ 'merchant-shifts/active/kantin': () => late })
  await vi.waitFor(() => expect(terminal.state.merchants.value).toHaveLength(2))
  const other = terminal.state.merchants.value?.[1]
  if (other) terminal.chooseMerchant(other)
  await reaches('none')
  arrive(shift)
  await late
  expect(terminal.state).toMatchObject({ activeMerchant: { id: 'koperasi' }, activeShift: { stage: 'none' } })
})

test.each([
  ['an empty object', {}, 'none'],
  ['nothing', null, 'none'],
  ['a 404', new ApiException('Tidak ada.', 404), 'none'],
  ['a 500', new ApiException('Rusak.', 500), 'unknown'],
  ['no answer', lost(), 'unknown'],
])('%s about the shift means "%s"', async (_what, answer, stage) => {
  const { reaches } = await openTerminal({ 'merchant-shifts/active/kantin': answer })
  await reaches(stage as string)
})

test('a shift whose opening was not answered is found open', async () => {
  const { terminal, answers, sent, reaches } = await openTerminal({
    'merchant-shifts/active/kantin': {},
    'merchant-shifts/open': lost(),
  })
  await reaches('none')
  expect(terminal.state.cashierNameInput).toBe('Sri')
  terminal.edit({ openingCashInput: '50.00' })
  await terminal.openShift()
  expect(sent).toEqual([])
  terminal.edit({ cashierNameInput: ' Sri ', openingCashInput: '50.000' })
  answers['merchant-shifts/active/kantin'] = shift
  await Promise.all([terminal.openShift(), terminal.openShift()])
  expect(sent).toEqual([
    ['merchant-shifts/open', { merchantId: 'kantin', cashierName: 'Sri', openingCash: 50_000 }],
  ])
  await reaches('open')
})

test('closing a shift empties the cart', async () => {
  const { terminal, answers, sent, reaches, answerDialog } = await openTerminal({
    'merchant-shifts/s1/close': shift,
  })
  await reaches('open')
  terminal.addToCart(rice)
  const closing = terminal.closeShift()
  answers['merchant-shifts/active/kantin'] = {}
  await answerDialog(75_000)
  await closing
  expect(sent).toEqual([['merchant-shifts/s1/close', { closingCash: 75_000 }]])
  expect(terminal.state.cart).toEqual([])
  await reaches('none')
})

test('what is paid stands still until the school has answered', async () => {
  let pay = (_answer: unknown) => {}
  const answered = new Promise(resolve => {
    pay = resolve
  })
  const { terminal, sent, reaches, answerDialog } = await openTerminal({ 'pos/payment': () => answered })
  await reaches('open')
  terminal.addToCart(rice)
  const paying = terminal.openPaymentDialog()
  void terminal.openPaymentDialog()
  await answerDialog('04123456')
  await answerDialog('123456')
  await vi.waitFor(() => expect(sent).toHaveLength(2))
  terminal.addToCart(rice)
  await terminal.openPaymentDialog()
  expect(terminal.state.cart).toMatchObject([{ quantity: 1 }])
  pay({ success: true })
  await paying
  expect(sent.map(([path]) => path)).toEqual(['pos/verify-rfid', 'pos/payment'])
  expect(terminal.state).toMatchObject({ cart: [], isBusy: false })
  await reaches('open')
})

test('a payment without an answer keeps the cart and leads to the history, also somebody who has left', async () => {
  const { container, terminal, reaches, answerDialog } = await openTerminal({ 'pos/payment': lost() })
  await reaches('open')
  terminal.addToCart(rice)
  const pay = async () => {
    const paying = terminal.openPaymentDialog()
    await answerDialog('04123456')
    await answerDialog('123456')
    return paying
  }
  await pay()
  await answerDialog(true)
  expect(terminal.state.cart).toHaveLength(1)
  await vi.waitFor(() => expect(terminal.state.tab).toBe('riwayat'))
  await vi.waitFor(() => expect(terminal.state.merchantTransactions.value).toHaveLength(1))

  const paying = pay()
  leave()
  await paying
  await answerDialog(true)
  await vi.waitFor(() => expect(container.get(snackbarsProvider)?.text).toMatch(/^Riwayat Transaksi/))
})
