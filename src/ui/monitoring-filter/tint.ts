import type { CSSProperties } from 'react'

/** A list's own colour carries white text; the brand colour knows which text it carries. */
export const tintOf = (accentColor: string | undefined) =>
  ({
    '--tint': accentColor ?? 'var(--brand)',
    '--on-tint': accentColor ? '#fff' : 'var(--on-brand)',
  }) as CSSProperties
