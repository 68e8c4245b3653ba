import type { CSSProperties } from 'react'

/**
 * Colours a piece and all that lies in it. Style sheets paint with `--tint`, with `--tint-mark` where it is an
 * icon, a ring or a line, with `--tint-text` where it is text, with `--tint-soft` behind such text, and with
 * `--on-tint` on a filled piece. Elsewhere they are the brand's.
 */
export const tintOf = (colour?: string) =>
  ({
    '--tint': colour ?? 'var(--brand)',
    // A given colour takes white text. The brand colour names its own text colour.
    '--on-tint': colour ? '#fff' : 'var(--on-brand)',
    // Given colours are chosen for a light page. On a dark one they would be too dark to see.
    '--tint-mark': `light-dark(var(--tint), ${onDark})`,
    '--tint-text': `light-dark(${onLight}, ${onDark})`,
    '--tint-soft': `light-dark(${washOf(10)}, ${washOf(30)})`,
  }) as CSSProperties

/** As dark as small text on its own tint must be, whatever the colour; less chroma keeps orange from turning red. */
const onLight = 'oklch(from var(--tint) min(l, 0.48) calc(c * min(1, 0.48 / l)) h)'
const onDark = 'color-mix(in srgb, var(--tint) 50%, #fff)'
const washOf = (percent: number) => `color-mix(in srgb, var(--tint) ${percent}%, transparent)`
