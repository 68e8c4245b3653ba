/** A field as a text; null when it is missing, which is not the same as empty. */
export const textIn = (value: unknown): string | null =>
  value === undefined || value === null ? null : String(value)
