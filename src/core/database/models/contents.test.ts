import { expect, test } from 'vitest'
import { contentsNameOf } from './contents'
import { model, text } from './model'

test('another property or collection gives another name, another order does not', () => {
  const guests = model('Guests', { fields: { id: text, name: text }, key: 'id' })
  const parcels = model('Parcels', { fields: { id: text }, key: 'id' })
  const name = contentsNameOf([guests, parcels])
  const reordered = model('Guests', { fields: { name: text, id: text }, key: 'id' })
  expect(contentsNameOf([parcels, reordered])).toBe(name)
  const others = [
    [guests],
    [guests, model('Parcels', { fields: { id: text, sender: text }, key: 'id' })],
    [guests, model('Letters', { fields: { id: text }, key: 'id' })],
  ]
  expect(new Set([name, ...others.map(contentsNameOf)]).size).toBe(4)
})
