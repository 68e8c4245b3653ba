import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** Ends a request with the status and the message that the app shows. */
export class Refusal extends Error {
  constructor(
    readonly status: ContentfulStatusCode,
    readonly answer: string | string[],
  ) {
    super(String(answer))
  }
}

export type Fields = Record<string, unknown>

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** A text field as it came; anything else counts as missing. */
export const textOf = (value: unknown) => (typeof value === 'string' ? value : '')
