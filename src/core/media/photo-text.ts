import { absoluteUrl, builtInBaseUrl } from '@/core/api/address'

/** A photo as the school's records hold it: the picture itself, a full address, or a path on the server. */
export type PhotoText =
  | { readonly kind: 'picture'; readonly dataUri: string }
  | { readonly kind: 'address' | 'path'; readonly text: string }

const BASE64 = /^[A-Za-z0-9+/\s]+={0,2}\s*$/
/** How a JPEG, PNG, WebP or GIF begins in base64. A JPEG begins like a path. */
const PICTURE_START = /^(\/9j\/|iVBORw0KGgo|UklGR|R0lGOD)/

/** None when there is no photo, or a damaged one. */
export function readPhotoText(photo: string | null | undefined): PhotoText | null {
  const text = photo?.trim()
  if (!text) return null
  if (text.startsWith('data:image/')) {
    const [header, ...contents] = text.split(';base64,')
    const content = contents.at(-1)
    return content === undefined ? { kind: 'picture', dataUri: text } : picture(header as string, content)
  }
  if (/^https?:\/\//i.test(text)) return { kind: 'address', text }
  const isBase64 =
    text.length > 100 && (!text.includes('/') || (PICTURE_START.test(text) && BASE64.test(text)))
  return isBase64 ? picture('data:image/jpeg', text) : { kind: 'path', text }
}

/** Browsers look at the bytes, so that the named type need not be the right one. */
function picture(header: string, base64: string): PhotoText | null {
  return BASE64.test(base64) ? { kind: 'picture', dataUri: `${header};base64,${base64}` } : null
}

/** Some records were written on a developer's machine and still name it. */
const DEVELOPMENT_SERVER = /^http:\/\/(localhost|127\.0\.0\.1):4000(?=\/|$)/

/** The full address of a photo or file; a path is taken relative to the school's API. */
export function resolveMediaUrl(raw: string | null | undefined, baseUrl?: string): string | null {
  const text = raw?.trim().replace(DEVELOPMENT_SERVER, '')
  if (!text) return null
  if (/^(https?:\/\/|data:image\/)/i.test(text)) return text
  const base = absoluteUrl(baseUrl?.trim() || builtInBaseUrl).href.replace(/\/$/, '')
  const path = text.startsWith('/') ? text : `/${text}`
  return base + (base.endsWith('/api') && path.startsWith('/api/') ? path.slice('/api'.length) : path)
}

/** Where the server's own files begin, beside its API. */
export const serverRoot = () => absoluteUrl(builtInBaseUrl).href.replace(/\/api\/?$/, '')
