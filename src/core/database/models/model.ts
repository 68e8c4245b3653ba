/** How one property reads back: a stored record may lack it, because it was written before the property existed. */
export interface Field<T> {
  read(stored: unknown): T
}

const field = <T>(missing: () => T): Field<T> => ({ read: stored => (stored ?? missing()) as T })

export const text = field(() => '')
export const flag = field(() => false)
export const texts = field((): string[] => [])
export const date = field(() => new Date(0))
/** An integer that was never stored must not read as 0, which would mean 0 points or a radius of 0 metres. */
const NO_INTEGER = -(2 ** 63)
export const integer = field(() => NO_INTEGER)
export const real = field(() => Number.NaN)

export const orNull = <T>(_: Field<T>): Field<T | null> => ({
  read: stored => (stored === undefined || Number.isNaN(stored) ? null : (stored as T | null)),
})

type Fields = Record<string, Field<unknown>>
type Values<F extends Fields> = { [K in keyof F]: F[K] extends Field<infer T> ? T : never }
type KeysHolding<R, V> = { [K in keyof R]: R[K] extends V ? K : never }[keyof R] & string
type NullableKeys<R> = { [K in keyof R]: null extends R[K] ? K : never }[keyof R]
type Draft<R, I> = Omit<R, NullableKeys<R> | keyof I> & Partial<R>

interface Options<F extends Fields, I> {
  fields: F
  /** The text that identifies a record on the wire. No two records share it. */
  key: KeysHolding<Values<F>, string | null>
  /** Further texts that no two records share. Any number of records may have none (null or ""). */
  unique?: KeysHolding<Values<F>, string | null>[]
  /** A record that claims a stored record's key takes its place instead of being refused. */
  replaces?: boolean
  /** Properties that queries look up or range over in a collection that grows. */
  indexes?: KeysHolding<Values<F>, string | Date | number | null>[]
  /** Is stored beside the collection, so that lists which do without it are read quickly. */
  longText?: KeysHolding<Values<F>, string | null>
  /** False while the school has not confirmed the record. */
  sentFlag?: KeysHolding<Values<F>, boolean>
  /** Takes much room, so it is deleted as soon as the school has the record. */
  keptUntilSent?: KeysHolding<Values<F>, string | null>
  /** What `create` fills in; a stored record that lacks the value does not get it. */
  initial?: () => I
}

/** One collection: every property of its records is declared here and nowhere else. */
export interface Model<R = object, I = unknown> {
  readonly name: string
  readonly fields: Fields
  readonly key: string
  readonly unique: readonly string[]
  readonly replaces: boolean
  readonly indexes: readonly string[]
  readonly longText: string | undefined
  readonly sentFlag: string | undefined
  readonly keptUntilSent: string | undefined
  /** A new record; what may be null starts as null. */
  create(values: Draft<R, I>): R & { id?: number }
  /** A record as the school has it. It names every property: each download would erase one that is left out. */
  whole(values: R): R & { id?: number }
}

export type RecordOf<M> = M extends Model<infer R, infer _> ? { id?: number } & R : never

// biome-ignore lint/complexity/noBannedTypes: a model without initial values has no keys there
export function model<F extends Fields, I extends Partial<Values<F>> = {}>(
  name: string,
  options: Options<F, I>,
): Model<Values<F>, I> {
  const { fields, key, unique = [], replaces = false, indexes = [] } = options
  const { longText, sentFlag, keptUntilSent, initial } = options
  const nullable = Object.keys(fields).filter(each => fields[each]?.read(undefined) === null)
  return {
    name,
    fields,
    key,
    unique: [key, ...unique],
    replaces,
    indexes,
    longText,
    sentFlag,
    keptUntilSent,
    create: values => {
      const nulls = Object.fromEntries(nullable.map(each => [each, null]))
      return { ...nulls, ...initial?.(), ...values } as Values<F>
    },
    whole: values => values,
  }
}
