import { createHash } from 'node:crypto'
import { settings } from '../src/settings.ts'

/** The host of an address in the settings; none when it lies on the page's own, or nowhere. */
export function hostOf(address: string): string[] {
  if (address === '' || /^\/(?!\/)/.test(address)) return []
  if (/^https:\/\//.test(address) && URL.canParse(address)) return [new URL(address).origin]
  const sentence = `src/settings.ts: "${address}" must begin with "https://", or with "/" on the page's own host. Browsers would refuse it.`
  // Without its stack: thirty lines about the build's own code would bury the sentence.
  throw Object.assign(new Error(sentence), { stack: sentence })
}

/** The scripts that are written into the page itself. */
const inlineScriptsOf = (page: string) =>
  [...page.matchAll(/<script>(.*?)<\/script>/gs)].map(
    ([, script = '']) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  )

/** Names every host that the school has configured; all others are refused by the browser. */
export function contentPolicy(page: string): string {
  const api = hostOf(settings.apiBaseUrl)
  const photos = settings.photoHosts.flatMap(hostOf)
  const push = settings.push
    ? ['https://firebaseinstallations.googleapis.com', 'https://fcmregistrations.googleapis.com']
    : []
  const rules = {
    'default-src': ["'self'"],
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...inlineScriptsOf(page)],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:', ...api, ...photos],
    'media-src': ["'self'", 'data:', 'blob:', ...api],
    'connect-src': ["'self'", 'data:', 'blob:', ...api, ...photos, ...hostOf(settings.downloadHost), ...push],
    'worker-src': ["'self'", 'blob:'],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'self'"],
  }
  return Object.entries(rules)
    .map(([rule, sources]) => [rule, ...new Set(sources)].join(' '))
    .join('; ')
}
