import { expect, test } from 'vitest'
import {
  addToCart,
  type CartEntry,
  cartLines,
  cartTotal,
  changeCartQuantity,
  parseCash,
  pressKeypadKey,
  removeCartLine,
  typedItem,
} from './cart'
import { builtInCatalogue, type KatalogItem } from './catalogue'

const [rice, bread] = builtInCatalogue as [KatalogItem, KatalogItem]
const fill = (...items: KatalogItem[]) => items.reduce<readonly CartEntry[]>(addToCart, [])

test('one line for each product, in the order in which they came', () => {
  const cart = fill(rice, bread, rice)
  expect(cartLines(cart, builtInCatalogue)).toEqual([
    { product: rice, quantity: 2 },
    { product: bread, quantity: 1 },
  ])
  expect(changeCartQuantity(cart, bread.id, -1)).toEqual(fill(rice, rice))
  expect(removeCartLine(cart, rice.id)).toEqual(fill(bread))
})

test('a new price applies to goods that are already in the cart, but not to a typed amount', () => {
  const cart = fill(rice, rice, typedItem(2_500, new Date()))
  const dearer = builtInCatalogue.map(item => (item === rice ? { ...item, price: 12_000 } : item))
  expect(cartTotal(cartLines(cart, builtInCatalogue))).toBe(22_500)
  expect(cartTotal(cartLines(cart, dearer))).toBe(26_500)
})

test.each([
  [0, ['1', '00', '00'], 10_000],
  [0, ['00', '0', '5'], 5],
  [10_000, ['backspace'], 1_000],
  [7, ['backspace', 'backspace'], 0],
  [123_456_789, ['0'], 123_456_789],
  [12_345_678, ['00', '0'], 123_456_780],
  [500, ['C'], 0],
])('%d and the keys %j make %d', (amount, keys, result) => {
  expect(keys.reduce(pressKeypadKey, amount)).toBe(result)
})

test.each([
  ['', 0],
  [' 50.000 ', 50_000],
  ['1.250.000', 1_250_000],
  ['50000', 50_000],
  ['50.00', null],
  ['50,5', null],
  ['-5', null],
  ['lima', null],
])('the cash %j is %s', (text, amount) => {
  expect(parseCash(text)).toBe(amount)
})
