import type { NotificationPayload } from '@/core/handles'

/** The object that a notification carries as JSON; none when the text is anything else. */
export function readPayload(text: string | null): NotificationPayload | null {
  try {
    const value: unknown = JSON.parse(text || 'null')
    return value && typeof value === 'object' && !Array.isArray(value) ? (value as NotificationPayload) : null
  } catch {
    return null
  }
}

/** A payload's "route" comes from outside, and "//host" would be somebody else's page. */
export const isOwnLocation = (route: unknown): route is string =>
  typeof route === 'string' && /^\/(?!\/)/.test(route)
