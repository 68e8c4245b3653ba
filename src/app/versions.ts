interface PrecachedFile {
  readonly url: string
  readonly revision?: string | null
}

const CACHE_PREFIX = 'corvanta-'

/** The start page names all other files, so its revision tells one version from another. */
export function versionOf(files: readonly (string | PrecachedFile)[]): string {
  const start = files.find(file => typeof file !== 'string' && file.url === 'index.html')
  return (start as PrecachedFile | undefined)?.revision ?? 'dev'
}

/** A page that an older version has opened still loads that version's screens. */
export async function fromAnyVersion({ request }: { request: Request }): Promise<Response> {
  return (await caches.match(request, { ignoreVary: true })) ?? fetch(request)
}

/** Called when a page has started with this version: without another one, nobody uses older files any more. */
export async function removeOldVersions(worker: ServiceWorkerGlobalScope, version: string): Promise<void> {
  const { waiting, installing } = worker.registration
  const pages = await worker.clients.matchAll({ type: 'window' })
  if (waiting || installing || pages.length > 1) return
  const old = (await caches.keys()).filter(name => name.startsWith(CACHE_PREFIX) && !name.includes(version))
  await Promise.all(old.map(name => caches.delete(name)))
}
