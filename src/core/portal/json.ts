/** An object of the school's answer, as it came. */
export type JsonMap = Readonly<Record<string, unknown>>

export const isJsonMap = (value: unknown): value is JsonMap =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Anything but an object reads as an empty one. */
export const asJsonMap = (value: unknown): JsonMap => (isJsonMap(value) ? value : {})

/** The objects of a list; anything but a list has none. */
export const mapsIn = (value: unknown): JsonMap[] => (Array.isArray(value) ? value.filter(isJsonMap) : [])

/** The value as a text without blanks around it; a missing or blank one gives the fallback. */
export const textOr = (value: unknown, fallback = '-'): string => String(value ?? '').trim() || fallback
