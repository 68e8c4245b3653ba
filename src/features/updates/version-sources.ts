import { builtInBaseUrl, normalizeBaseUrl, requestUrl } from '@/core/api/address'
import { createTransport } from '@/core/api/transport'
import { isJsonMap } from '@/core/json'
import type { Host } from '@/platform/host'
import { settings } from '@/settings'
import type { VersionDocument } from './version-info'

const downloadBase = normalizeBaseUrl(settings.downloadHost)

const sources = [
  { base: builtInBaseUrl, path: 'ota/version', failure: 'Failed fetching from /ota/version' },
  { base: downloadBase, path: 'api/download/info', failure: 'Failed fallback to landing API' },
  { base: downloadBase, path: 'download/version.json', failure: 'Failed fallback to version.json' },
]

const headers = {
  Accept: 'application/json',
  'Cache-Control': 'no-cache, no-store, must-revalidate',
  Pragma: 'no-cache',
}

/** The first document that any source gives. Needs no session, because a signed-out device updates, too. */
export async function fetchVersionDocument(host: Host, now: number): Promise<VersionDocument | null> {
  const send = createTransport(host)
  for (const { base, path, failure } of sources) {
    try {
      const url = requestUrl(base, path, { t: now })
      const { status, body } = await send({ method: 'GET', url, headers, patienceMs: 8000 })
      if (status === 200 && isJsonMap(body)) return body
    } catch (error) {
      console.warn(`⚠️ [AppUpdateService] ${failure}: ${error}`)
    }
  }
  return null
}

/** The page that the document names, if it is an https address; else the school's own. */
export function downloadPage(named: string): string {
  const url = URL.parse(named.trim())
  return url?.protocol === 'https:' ? url.href : requestUrl(downloadBase, 'download').href
}
