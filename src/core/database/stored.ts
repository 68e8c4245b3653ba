import type { Model } from './models/model'

export interface Row {
  id?: number
}
export type Stored<T extends Row> = T & { id: number }

/** A stored record has this property only while it waits to be sent. A boolean could not be indexed. */
export const WAITING = 'waiting'

/** The stores of a collection, with their keys and indexes. */
export function storesOf(model: Model): Record<string, string> {
  const unique = model.unique.map(each => `&${each}`)
  const indexes = ['++id', ...unique, ...model.indexes, ...(model.sentFlag ? [WAITING] : [])]
  return { [model.name]: indexes.join(), ...(model.longText && { [longTextsOf(model)]: 'id' }) }
}

export const longTextsOf = (model: Model) => `${model.name}.longText`

export function toStored(model: Model, record: Row): Record<string, unknown> {
  const stored: Record<string, unknown> = { ...record }
  if (stored.id === undefined) delete stored.id
  for (const name in model.fields) {
    const value = stored[name]
    if (value === undefined) throw new TypeError(`${model.name}.${name} has no value`)
    // An invalid date could be stored, but never sent.
    const isNoDate = value instanceof Date && Number.isNaN(value.getTime())
    if (isNoDate) throw new TypeError(`${model.name}.${name} is no date`)
  }
  // The empty text would collide in an index; it reads back as "no value" does.
  for (const name of model.unique) if (stored[name] === '') delete stored[name]
  if (model.sentFlag && !stored[model.sentFlag]) stored[WAITING] = 1
  return stored
}

export function fromStored<T extends Row>(model: Model, stored: Record<string, unknown>): Stored<T> {
  for (const name in model.fields) {
    // What was left out stays undefined: the record cannot be stored back without it.
    if (name !== model.longText || name in stored) stored[name] = model.fields[name]?.read(stored[name])
  }
  delete stored[WAITING]
  return stored as unknown as Stored<T>
}
