import type { Model } from './models/model'

/** A record of which a test names only what matters there. Other texts are empty, numbers 0, flags off, times long ago. */
export function sample<R extends object, I>(model: Model<R, I>, values: Partial<R>): R & { id?: number } {
  const empty = Object.entries(model.fields).map(([name, field]) => {
    const missing = field.read(undefined)
    return [name, typeof missing === 'number' ? 0 : missing]
  })
  return { ...Object.fromEntries(empty), ...model.create({} as never), ...values }
}
