/** The same work without the application: what a device can do at best. */

export function settled<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })
}

const committed = (transaction: IDBTransaction) =>
  new Promise<void>((resolve, reject) => {
    transaction.oncomplete = () => resolve()
    transaction.onerror = () => reject(transaction.error)
  })

export const openPlain = (name: string) => settled(indexedDB.open(name))
export const dropDatabase = (name: string) => settled(indexedDB.deleteDatabase(name))

/** Writes all rows of a database into a new one with the same stores and indexes, and tells how long it took. */
export async function copyPlainly(name: string): Promise<number> {
  const source = await openPlain(name)
  const names = [...source.objectStoreNames]
  const reading = source.transaction(names)
  const stores = names.map(each => reading.objectStore(each))
  const shapes = stores.map(({ name: store, keyPath, autoIncrement, indexNames }, at) => ({
    store,
    options: { keyPath, autoIncrement },
    indexes: [...indexNames].map(each => (stores[at] as IDBObjectStore).index(each)),
  }))
  const rows = await Promise.all(stores.map(each => settled(each.getAll())))

  const opening = indexedDB.open(`${name}-plain`)
  opening.onupgradeneeded = () => {
    for (const { store, options, indexes } of shapes) {
      const created = opening.result.createObjectStore(store, options)
      for (const { name: index, keyPath, unique } of indexes) created.createIndex(index, keyPath, { unique })
    }
  }
  const copy = await settled(opening)
  const start = performance.now()
  const writing = copy.transaction(names, 'readwrite', { durability: 'strict' })
  names.forEach((each, index) => {
    const store = writing.objectStore(each)
    for (const row of rows[index] ?? []) store.put(row)
  })
  await committed(writing)
  const took = performance.now() - start
  source.close()
  copy.close()
  await dropDatabase(`${name}-plain`)
  return took
}

/** Reads rows and writes them back, a hundred in each transaction. */
export async function updatePlainly(store: string, count: number): Promise<number> {
  const database = await openPlain('ordana_mobile')
  const rows = await settled(database.transaction(store).objectStore(store).getAll(undefined, count))
  const start = performance.now()
  for (let first = 0; first < rows.length; first += 100) {
    const writing = database.transaction(store, 'readwrite', { durability: 'strict' })
    for (const row of rows.slice(first, first + 100)) writing.objectStore(store).put(row)
    await committed(writing)
  }
  const took = performance.now() - start
  database.close()
  return took
}
