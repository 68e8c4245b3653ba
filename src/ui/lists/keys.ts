/**
 * Gives each record a key that does not depend on its position, so that newer records above do not move what somebody
 * is reading. Equal records are numbered, because a page of the school may repeat a record of the page before.
 */
export function keysOf<T>(records: readonly T[], nameOf: (record: T) => unknown = each => each): string[] {
  const seen = new Map<string, number>()
  return records.map(record => {
    const name = JSON.stringify(nameOf(record))
    const times = (seen.get(name) ?? 0) + 1
    seen.set(name, times)
    return `${name} ${times}`
  })
}
