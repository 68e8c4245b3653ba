import type { Collection } from './collection'
import type { Row, Stored } from './stored'

/**
 * Marks what the school has confirmed. `sent` holds the upload items by the records' wire identifier; a record
 * that has changed meanwhile, so that its item would now be another one, keeps waiting.
 */
export function markSent<T extends Row>(
  collection: Collection<T>,
  sent: ReadonlyMap<string, unknown>,
  buildItem: (record: Stored<T>) => unknown,
): Promise<void> {
  const { key, sentFlag, keptUntilSent } = collection.model
  if (!sentFlag) throw new TypeError(`${collection.name} is never sent`)
  const isSent = { [sentFlag]: true, ...(keptUntilSent && { [keptUntilSent]: null }) }
  return collection.write(async () => {
    const records = await collection.withKeys([...sent.keys()])
    const unchanged = records.filter(record => {
      const item = sent.get(record[key as keyof T] as string)
      return JSON.stringify(buildItem(record)) === JSON.stringify(item)
    })
    await collection.putAll(unchanged.map(record => ({ ...record, ...isSent })))
  })
}
