import type { JsonMap } from '@/core/json'
import { readInstant } from '@/core/time'

/** A value of a kind that its field cannot hold: the record is skipped, and the stored copy stays. */
export class UnreadableValue extends Error {
  constructor(key: string, value: unknown) {
    super(`"${key}" holds ${JSON.stringify(value)?.slice(0, 60)}`)
    this.name = 'UnreadableValue'
  }
}

/** The text form of a value, none for null. */
export function textForm(value: unknown): string | null {
  if (value === null || value === undefined) return null
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

/**
 * Reads one record of an answer. Each reader takes the first of its keys that holds a value, in camel case or
 * in the snake case of older servers, and gives null when none does.
 */
export class ServerRecord {
  constructor(readonly source: JsonMap) {}

  value(...keys: string[]): unknown {
    return this.#find(keys)?.[1]
  }

  /** The text form of whatever stands there: identifiers come as numbers too. */
  form(...keys: string[]): string | null {
    return textForm(this.value(...keys))
  }

  /** The text form without blanks around it; empty when there is none. */
  id(...keys: string[]): string {
    return this.form(...keys)?.trim() ?? ''
  }

  text(...keys: string[]): string | null {
    return this.#typed<string>('string', keys)
  }

  flag(...keys: string[]): boolean | null {
    return this.#typed<boolean>('boolean', keys)
  }

  number(...keys: string[]): number | null {
    return this.#typed<number>('number', keys)
  }

  integer(...keys: string[]): number | null {
    const number = this.number(...keys)
    return number === null ? null : Math.trunc(number)
  }

  /** Null also for a text that is no date. */
  date(...keys: string[]): Date | null {
    return readInstant(this.value(...keys) ?? '')
  }

  #find(keys: string[]): [key: string, value: unknown] | undefined {
    for (const key of keys) {
      const value = this.source[key] ?? this.source[snakeCase(key)]
      if (value !== null && value !== undefined) return [key, value]
    }
  }

  #typed<T>(type: 'string' | 'boolean' | 'number', keys: string[]): T | null {
    const [key, value] = this.#find(keys) ?? ['', null]
    if (value === null) return null
    if (typeof value !== type) throw new UnreadableValue(key, value)
    return value as T
  }
}

const snakeCases = new Map<string, string>()

function snakeCase(key: string): string {
  let snake = snakeCases.get(key)
  if (snake === undefined) {
    snake = key.replace(/[A-Z]/g, letter => `_${letter.toLowerCase()}`)
    snakeCases.set(key, snake)
  }
  return snake
}
