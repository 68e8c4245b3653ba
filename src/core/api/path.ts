/**
 * Builds a path in which every inserted value is one encoded segment:
 * apiPath`guests/${id}/exit`. An identifier that would climb out of its place is refused.
 */
export function apiPath(texts: TemplateStringsArray, ...values: (string | number)[]): string {
  return texts.reduce((path, text, index) => path + segment(values[index - 1] ?? '') + text)
}

function segment(value: string | number): string {
  const text = String(value)
  if (text === '' || text === '.' || text === '..') throw new Error(`"${text}" is no identifier`)
  return encodeURIComponent(text)
}
