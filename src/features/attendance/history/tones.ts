import type { CSSProperties } from 'react'
import { tintOf } from '@/ui/pieces'

/** The colour of a text, and of the badge behind it on a light page. */
type Tone = readonly [text: string, badge: string]

const statusTones: Readonly<Record<string, Tone>> = {
  Hadir: ['#286958', '#E2FAF1'],
  Terlambat: ['#B45309', '#FDF5E6'],
  Izin: ['#1565C0', '#E3F2FD'],
  Sakit: ['#6A1B9A', '#F3E5F5'],
}

export const statusTone = (status: string): Tone => statusTones[status] ?? ['#BA1A1A', '#FFECEB']

export const tones = {
  face: ['#0D9488', '#E0F2F1'],
  card: ['#1565C0', '#E3F2FD'],
  waiting: ['#E65100', '#FFF3E0'],
  sent: ['#2E5444', '#E8F5E9'],
} satisfies Record<string, Tone>

/** The tint, and `--badge` for what stands in one. */
export const toneStyle = ([text, badge]: Tone) => ({ ...tintOf(text), '--badge': badge }) as CSSProperties
