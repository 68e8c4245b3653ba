import type { CSSProperties } from 'react'

/**
 * Colours a piece and all that lies in it. Style sheets paint with `--tint`, with `--tint-text` where it is
 * text, with `--tint-soft` behind such text, and with `--on-tint` on a filled piece. Elsewhere they are the
 * brand's.
 */
export const tintOf = (colour?: string) =>
  ({
    '--tint': colour ?? 'var(--brand)',
    // A colour of a list's own carries white text, the brand colour knows its own.
    '--on-tint': colour ? '#fff' : 'var(--on-brand)',
    // Those colours are chosen for a light page; as text on a dark one they would be too dark to read.
    '--tint-text': 'light-dark(var(--tint), color-mix(in srgb, var(--tint) 50%, #fff))',
    '--tint-soft': `light-dark(${washOf(10)}, ${washOf(30)})`,
  }) as CSSProperties

const washOf = (percent: number) => `color-mix(in srgb, var(--tint) ${percent}%, transparent)`
