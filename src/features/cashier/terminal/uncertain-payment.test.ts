import { expect, test } from 'vitest'
import { readPosTransaction } from '../pos-transaction'
import { isMade, isSamePayment, type UncertainPayment } from './uncertain-payment'

const lunch = { transactionNumber: 'T2', studentNis: '240001', debit: 10_000 }
const earlier = { transactionNumber: 'T1', studentNis: '240001', debit: 10_000 }

function asked(listed: readonly object[] | null, change: Partial<UncertainPayment> = {}): UncertainPayment {
  return {
    sale: { total: 10_000 } as UncertainPayment['sale'],
    holder: { namaLengkap: 'Ahmad', nis: '240001', currentBalance: 0 },
    cardUid: '04123456',
    goods: [],
    occasion: new Date('2026-03-03T12:00:00+07:00'),
    numbersBefore: new Set(['T1']),
    isOver: true,
    salesSince: listed?.map(row => readPosTransaction({ ...row })) ?? null,
    ...change,
  }
}

const at = (time: string) => ({ transactionTime: `2026-03-03T${time}:00+07:00` })
const noListBefore = { numbersBefore: null }

test.each<[what: string, listed: object[] | null, isIt: boolean, change?: Partial<UncertainPayment>]>([
  ['a new sale', [lunch, earlier], true],
  ['a new sale, by a clock that is hours behind', [{ ...lunch, ...at('07:00') }], true],
  ['a new sale that is reported as a credit', [{ ...lunch, debit: 0, credit: '10.000' }], true],
  ['the sale before', [earlier], false],
  ['another student’s', [{ ...lunch, studentNis: '240002' }], false],
  ['another amount', [{ ...lunch, debit: 3_000 }], false],
  ['a sale without a student', [{ debit: 10_000, ...at('12:00') }], false],
  ['a later one without a number', [{ ...lunch, transactionNumber: null, ...at('11:58') }], true],
  ['an older one without a number', [{ ...lunch, transactionNumber: null, ...at('11:50') }], false],
  ['a later one, where no list was known before', [{ ...lunch, ...at('12:01') }], true, noListBefore],
  ['an older one, where no list was known before', [{ ...earlier, ...at('11:50') }], false, noListBefore],
  ['no list', null, false],
])('%s in the school’s list', (_what, listed, isIt, change) => {
  expect(isMade(asked(listed, change))).toBe(isIt)
})

const brokeDown = asked([earlier])
const lost = asked([earlier], { isOver: false })

test.each<[answers: string, requests: UncertainPayment[], isSame: boolean]>([
  ['never asked for', [], false],
  ['no answer', [lost], true],
  ['a breakdown', [brokeDown], true],
  ['two breakdowns', [brokeDown, brokeDown], false],
  ['no answer, then breakdowns', [lost, brokeDown, brokeDown], true],
  ['a breakdown, then no answer', [brokeDown, lost], true],
  ['two breakdowns, and no list since', [brokeDown, asked(null)], true],
  ['two breakdowns, and a new sale', [brokeDown, asked([lunch])], true],
  ['two breakdowns, and somebody else’s new sale', [brokeDown, asked([{ ...lunch, studentNis: '7' }])], true],
  ['two breakdowns, and a sale without a number', [brokeDown, asked([{ debit: 10_000 }])], true],
  ['two breakdowns, and a new sale of another amount', [brokeDown, asked([{ debit: 3_000 }])], false],
  ['two breakdowns, and no list before', [brokeDown, asked([earlier], noListBefore)], true],
])('after %s "Bayar" again means the same payment: %#', (_answers, requests, isSame) => {
  expect(isSamePayment(requests)).toBe(isSame)
})
