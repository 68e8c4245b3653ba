/**
 * A key for each record, by which its row is known wherever it stands: so the browser keeps in its place what people
 * read while newer records come in above it. A page of the school may begin with a record that has stood on the one
 * before, and some records are alike.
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
