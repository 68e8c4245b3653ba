import { settings } from '@/settings'

/** Every address of the API ends with "/" and is never plain http. */
export function normalizeBaseUrl(text: string): string {
  const trimmed = text.trim()
  const closed = trimmed.endsWith('/') ? trimmed : `${trimmed}/`
  return closed.replace(/^http:\/\//, 'https://')
}

export const builtInBaseUrl = normalizeBaseUrl(settings.apiBaseUrl)

/** An address that begins with "/" lies on the host from which the page, or its service worker, came. */
export function absoluteUrl(address: string): URL {
  return new URL(address, globalThis.location?.href ?? 'http://localhost/')
}

/**
 * Joins as text, because `new URL("/x", base)` would drop the "/api" of the base. A path may bring its own
 * query, and an absolute address stays as it is.
 */
export function requestUrl(
  baseUrl: string,
  path: string,
  queryParameters: Readonly<Record<string, string | number | boolean | null | undefined>> = {},
): URL {
  const url = absoluteUrl(/^https?:\/\//i.test(path) ? path : baseUrl + path.replace(/^\/+/, ''))
  for (const [name, value] of Object.entries(queryParameters)) {
    if (value !== null && value !== undefined) url.searchParams.append(name, String(value))
  }
  return url
}

/** A stored address may change the scheme, port or path of the built-in one, never its host. */
export function acceptedServerUrl(stored: string, baseUrl: string): string | null {
  const own = absoluteUrl(baseUrl).hostname
  return URL.canParse(stored.trim()) && new URL(stored.trim()).hostname === own
    ? normalizeBaseUrl(stored)
    : null
}
