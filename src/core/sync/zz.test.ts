import 'fake-indexeddb/auto'
import { test } from 'vitest'
import Dexie from 'dexie'

test('real', async () => {
  for (const mode of ['alone', 'pair', 'delayed', 'chain']) {
    const db = new Dexie(`x-${mode}`, { cache: 'disabled' })
    db.version(1).stores({ a: '++id', b: '++id' })
    await db.open()
    const write = () => db.transaction('rw', ['a'], async () => { const all = await db.table('a').toArray(); await db.table('a').bulkPut([{ n: all.length }]) })
    if (mode === 'alone') await write()
    if (mode === 'pair') await Promise.allSettled([write(), db.table('b').toArray()])
    if (mode === 'delayed') await Promise.allSettled([(async () => { await write() })(), (async () => { await db.table('b').toArray(); await new Promise(r => setTimeout(r, 5)) })()])
    if (mode === 'chain') await Promise.allSettled([(async () => { await db.table('b').toArray(); await write() })(), (async () => { await db.table('b').toArray() })()])
    console.log(mode, 'trans after:', !!Dexie.currentTransaction)
    await null
    console.log(mode, 'trans after tick:', !!Dexie.currentTransaction)
    console.log(await db.transaction('rw', ['b'], async () => { await db.table('b').toArray(); await db.table('b').bulkPut([{ n: 1 }]) }).then(() => 'ok', (e: unknown) => String(e)))
  }
})
