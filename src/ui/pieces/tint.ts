import type { CSSProperties } from 'react'

/**
 * Gives a piece its colour; its style sheet composes `tinted` and paints with `--tint`, `--tint-text` and
 * `--on-tint`. A colour of a list's own carries white text, the brand colour knows its own.
 */
export const tintOf = (colour?: string) =>
  ({ '--tint': colour ?? 'var(--brand)', '--on-tint': colour ? '#fff' : 'var(--on-brand)' }) as CSSProperties
