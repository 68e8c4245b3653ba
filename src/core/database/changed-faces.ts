import { filterSantriEmbeddingUnsynced, selectSantriServerId, withoutFace } from './catalogue'
import { watchDatabase } from './live'
import type { LocalDatabase } from './local-database'

/**
 * For work with what the school tells of faces. `changed` holds the `serverId` of each student whose face waits for its
 * upload, or is enrolled or deleted here meanwhile. About them the school's answer may be out of date, even when it has
 * confirmed the face by then.
 */
export async function whileFacesMayChange<R>(
  { santriCollection }: LocalDatabase,
  work: (changed: ReadonlySet<string>) => Promise<R>,
): Promise<R> {
  const changed = new Set<string>()
  const ended = new AbortController()
  try {
    await new Promise<void>((resolve, reject) => {
      const waiting = santriCollection.find(filterSantriEmbeddingUnsynced, withoutFace)
      const add = (serverIds: string[]) => {
        for (const each of serverIds) changed.add(each)
        resolve()
      }
      watchDatabase(() => selectSantriServerId(waiting), add, ended.signal, reject)
    })
    return await work(changed)
  } finally {
    ended.abort()
  }
}
