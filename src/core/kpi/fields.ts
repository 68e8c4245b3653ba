import { isJsonMap, type JsonMap, valueIn } from '@/core/json'

/** The first of these keys that holds something, as a text; numbers are texts too. */
export function textIn(map: JsonMap, ...keys: string[]): string | null {
  const value = valueIn(map, ...keys)
  return value === null ? null : String(value)
}

/** A wrong salary is worse than none: a number sent as text is refused. */
export function numberIn(map: JsonMap, ...keys: string[]): number | null {
  const value = valueIn(map, ...keys)
  if (value !== null && typeof value !== 'number') throw new TypeError(`"${keys[0]}" is a number`)
  return value
}

export function wholeNumberIn(map: JsonMap, ...keys: string[]): number | null {
  const value = numberIn(map, ...keys)
  return value === null ? null : Math.trunc(value)
}

export function flagIn(map: JsonMap, key: string): boolean | null {
  const value = valueIn(map, key)
  if (value !== null && typeof value !== 'boolean') throw new TypeError(`"${key}" is true or false`)
  return value
}

export function listOf<T>(value: unknown, read: (map: JsonMap) => T): T[] {
  if (!Array.isArray(value)) throw new TypeError('A list was expected')
  return value.map(each => {
    if (!isJsonMap(each)) throw new TypeError('A list of objects was expected')
    return read(each)
  })
}
