/**
 * A key for each row, from what tells its record apart. By them the browser keeps in its place what people read while
 * newer records come in above it. The same record may stand there twice, as where one page of the school ends and the
 * next begins.
 */
export function rowKeys(ids: readonly unknown[]): string[] {
  const seen = new Map<unknown, number>()
  return ids.map(id => {
    const times = (seen.get(id) ?? 0) + 1
    seen.set(id, times)
    return `${id} ${times}`
  })
}
