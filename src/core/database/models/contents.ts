import type { Model } from './model'

/**
 * Names what a version of the application keeps of the school: with a new property or collection the name is another
 * one, whatever the order in which they are declared.
 */
export function contentsNameOf(models: readonly Pick<Model, 'name' | 'fields'>[]): string {
  const properties = models.flatMap(({ name, fields }) =>
    Object.keys(fields).map(field => `${name}.${field}`),
  )
  let sum = 0
  for (const character of properties.sort().join()) {
    sum = (Math.imul(sum, 31) + character.charCodeAt(0)) | 0
  }
  return (sum >>> 0).toString(36)
}
