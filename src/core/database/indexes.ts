import type { Condition, Range, Value } from './conditions'
import type { Model } from './models/model'
import { WAITING } from './stored'

/** The part of an index that holds every record which can match; without one the whole collection is read. */
export function bestRange(model: Model, conditions: readonly Condition<never>[]): Range | undefined {
  const ranges = conditions.flatMap(each => (each.range ? (indexed(model, each.range) ?? []) : []))
  return ranges.find(range => range.from === range.to) ?? ranges[0]
}

function indexed(model: Model, range: Range): Range | undefined {
  const { field, from, to } = range
  if (field === model.sentFlag) return from === false ? { field: WAITING, from: 1, to: 1 } : undefined
  if (!model.unique.includes(field) && !model.indexes.includes(field)) return undefined
  // Null is in no index and comes before everything, so a range without a lower end would miss it.
  const holdsNull = model.fields[field]?.read(undefined) === null
  return isKey(from) || (from === undefined && isKey(to) && !holdsNull) ? range : undefined
}

const isKey = (value: Value | undefined) => value !== undefined && value !== null && value !== ''
