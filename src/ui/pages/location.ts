/** A place in the application: a path of the route table and its query, as in "/izin?tab=1". */
export interface PageLocation {
  readonly path: string
  readonly query: URLSearchParams
}

export function readLocation(location: string): PageLocation {
  const split = location.indexOf('?')
  return split < 0
    ? { path: location, query: new URLSearchParams() }
    : { path: location.slice(0, split), query: new URLSearchParams(location.slice(split + 1)) }
}

/** Writes a location with its query encoded; absent values are left out. */
export function locationOf(
  path: string,
  query: Record<string, string | number | null | undefined> = {},
): string {
  const present = Object.entries(query).flatMap(([key, value]) =>
    value === null || value === undefined ? [] : [[key, String(value)]],
  )
  return present.length === 0 ? path : `${path}?${new URLSearchParams(present)}`
}
