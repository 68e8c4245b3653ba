import type { SchoolApi } from '@/core/api/contract'
import { type Collection, type LocalDatabase, markSent, type Stored } from '@/core/database'
import { hasLocalId, type ServerMap, type UploadItem } from '../wire'

export interface UploadContext {
  readonly api: SchoolApi
  readonly db: LocalDatabase
  readonly log: (line: string) => void
  /** False once the person under whose session the records go up has left. */
  readonly ownedBy: () => Promise<boolean>
}

interface Recorded {
  id?: number
  localId: string | null
}

/** How the unsent records of one collection reach the school. */
export interface Channel<T extends Recorded> {
  readonly collection: Collection<T>
  readonly path: string
  /** The one member of the request's body; it holds the items. */
  readonly key: string
  readonly chunkSize: number
  readonly toItem: (record: T) => UploadItem
  /** Which of the sent identifiers an answer confirms. */
  readonly confirmed: (answer: unknown, sent: readonly string[]) => readonly string[]
  readonly failed: (error: unknown) => void
}

/** Sends chunk after chunk and marks what the school confirms. What it refuses stays for the next run. */
export async function uploadRecords<T extends Recorded>(
  { api, ownedBy }: UploadContext,
  channel: Channel<T>,
  records: readonly Stored<T>[],
): Promise<void> {
  const waiting = records.filter(hasLocalId)
  for (let start = 0; start < waiting.length; start += channel.chunkSize) {
    if (!(await ownedBy())) return
    try {
      const chunk = waiting.slice(start, start + channel.chunkSize)
      const items = new Map(chunk.map(record => [String(record.localId), channel.toItem(record)]))
      const answer = await api.apiPost(channel.path, { [channel.key]: [...items.values()] })
      const confirmed = new Set(channel.confirmed(answer, [...items.keys()]))
      const sent = new Map([...items].filter(([localId]) => confirmed.has(localId)))
      if (sent.size > 0) await markSent(channel.collection, sent, channel.toItem)
    } catch (error) {
      channel.failed(error)
    }
  }
}

/** The object that a successful answer is; none for any other. */
export function successOf(answer: unknown): ServerMap | null {
  const body = mapOf(answer)
  return body?.success === true ? body : null
}

export function mapOf(value: unknown): ServerMap | null {
  return typeof value === 'object' && value !== null ? (value as ServerMap) : null
}

export function idsOf(value: unknown): string[] | null {
  return Array.isArray(value) ? value.map(String) : null
}

/** The identifiers that the school confirms for one table of "sync/upload". */
export function extractSuccessIds(results: unknown, key: string): string[] {
  return idsOf(mapOf(mapOf(results)?.[key])?.successIds) ?? []
}
