/** When the access token expires; null when it does not say. */
export function readJwtExpiry(token: string): Date | null {
  const payload = token.split('.')[1]
  if (payload === undefined) return null
  try {
    const bytes = Uint8Array.from(atob(payload.replaceAll('-', '+').replaceAll('_', '/')), byte =>
      byte.charCodeAt(0),
    )
    const claims: unknown = JSON.parse(new TextDecoder().decode(bytes))
    const seconds = (claims as { exp?: unknown } | null)?.exp
    return typeof seconds === 'number' ? new Date(Math.trunc(seconds) * 1000) : null
  } catch {
    return null
  }
}
