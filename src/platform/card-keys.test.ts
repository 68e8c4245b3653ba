import { expect, test } from 'vitest'
import { type KeyPress, nothingTyped, readKey } from './card-keys'

/** Types the keys 5 ms apart; gives the cards read and the keys that stayed with the page. */
function type(keys: string[], where: Partial<KeyPress> = {}, typing = nothingTyped, start = 1000) {
  const cards: string[] = []
  const left: string[] = []
  keys.forEach((key, index) => {
    const press = { key, at: start + index * 5, inTextField: false, isShortcut: false, ...where }
    const read = readKey(typing, press)
    typing = read.typing
    if (read.card) cards.push(read.card)
    if (!read.isTaken) left.push(key)
  })
  return { cards, left, typing }
}

test.each([
  ['a number and Enter', [...'1446253060', 'Enter'], ['1446253060'], []],
  ['a number of any length', ['7', 'Enter'], ['7'], []],
  [
    'a reader that types capital hex letters with Shift',
    ['0', '4', 'Shift', 'A', 'Enter'],
    ['04A'],
    ['Shift'],
  ],
  ['a reader that ends with two Enters', ['1', '2', 'Enter', 'Enter'], ['12'], []],
  ['two cards at once', ['1', 'Enter', '2', 'Enter'], ['1', '2'], []],
  ['a person who presses a button with Enter', ['Tab', 'Enter'], [], ['Tab', 'Enter']],
  ['a number without Enter, which only the pause can end', [...'2864'], [], []],
])('%s', (_, keys, cards, left) => {
  expect(type(keys)).toMatchObject({ cards, left })
})

test('typing in a text field and shortcuts stay with the page', () => {
  const keys = [...'1234', 'Enter']
  expect(type(keys, { inTextField: true })).toMatchObject({ cards: [], left: keys })
  expect(type(['c', '0'], { isShortcut: true })).toMatchObject({ left: ['c', '0'], typing: { text: '' } })
})

test('an Enter some time after a card is a person’s, and stays with the page', () => {
  const { typing } = type(['1', 'Enter'])
  expect(type(['Enter'], {}, typing, 1500).left).toEqual(['Enter'])
})
