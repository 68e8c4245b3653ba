import { type JsonMap, textOr, valueIn } from '@/core/json'
import type { SantriProfileBundle } from './bundle'
import { nameIn } from './profile'

export interface Child {
  readonly id: string
  readonly name: string
}

/** The students of an account, as the school lists them. */
export const childrenIn = ({ daftarAnak }: SantriProfileBundle): Child[] =>
  daftarAnak.map(child => ({ id: String(child.id ?? ''), name: textOr(nameIn(child)) }))

const idKeys = ['siswaId', 'siswa_id', 'studentId', 'student_id', 'santriId', 'santri_id', 'santriServerId']

/**
 * The child whom a piece of news is about: its payload, with "title" and "body". None when it names nobody, or
 * several.
 */
export function childInNews(news: JsonMap, children: readonly Child[]): Child | null {
  const id = textOr(valueIn(news, ...idKeys), '')
  if (id) return children.find(child => child.id === id) ?? null
  let text = [news.title, news.body].map(wordsOf).join('|')
  const names = [...new Set(children.map(({ name }) => wordsOf(name)))].filter(name => name.trim())
  // "Ahmad" is not meant where "Ahmad Fauzan" stands.
  const named = names
    .sort((one, other) => other.length - one.length)
    .filter(name => {
      const before = text
      text = text.replaceAll(name, ' | ')
      return text !== before
    })
  const meant = children.filter(({ name }) => named.includes(wordsOf(name)))
  return meant.length === 1 ? (meant[0] ?? null) : null
}

/** In lower case, each word between two blanks of its own. Apostrophes are written in many ways, or left out. */
function wordsOf(text: unknown): string {
  const words = textOr(text, '')
    .toLowerCase()
    .replace(/['`´‘’ʻʼ]/g, '')
  return ` ${(words.match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).join('  ')} `
}

/** As many words of a child's name as tell it from the others: "Ahmad", or "Muhammad Ali" beside "Muhammad Zaki". */
export function shortNameOf({ id, name }: Child, children: readonly Child[]): string {
  const words = name.split(/\s+/)
  const beginnings = words.map((_, index) => `${words.slice(0, index + 1).join(' ')} `)
  const others = children.filter(child => child.id !== id)
  const own = beginnings.find(start => !others.some(other => `${other.name} `.startsWith(start)))
  return own?.trim() ?? name
}
