import type { SantriModel } from '@/core/database'
import { parseDecimal } from '@/core/numbers'

/** 192 numbers of unit length: the nearer two of them lie, the more alike are the faces. */
export type Embedding = readonly number[]

/** The model of this device, as it is written with every face that is enrolled here. */
export const DEVICE_MODEL = 'mobilefacenet-192d'
const UNNAMED_MODEL = 'face-api-128d'
const deviceModelSpellings = [DEVICE_MODEL, 'mobilefacenet_192d', 'mobilefacenet-v1-192d']

/** Only faces that the same model has measured can be compared. */
export const isTemplateModelCompatible = (version: string) =>
  deviceModelSpellings.includes(version.trim() || UNNAMED_MODEL)

export function isFaceEmbeddingPresent({ faceEmbedding }: Pick<SantriModel, 'faceEmbedding'>): boolean {
  const text = faceEmbedding?.trim() ?? ''
  return text.length >= 5 && text !== 'null' && (text.startsWith('[') || text.includes(','))
}

/** Reads an embedding as the school or this device has stored it: a list, its JSON, or numbers between commas. */
export function parseEmbeddingText(value: unknown): number[] | null {
  const numbers = Array.isArray(value) ? value : typeof value === 'string' ? numbersIn(value.trim()) : []
  const finite = numbers.filter((each): each is number => Number.isFinite(each))
  return finite.length > 0 ? finite : null
}

function numbersIn(text: string): unknown[] {
  if (!text.startsWith('[') || !text.endsWith(']')) {
    return text.includes(',') ? text.split(',').map(part => parseDecimal(part) ?? 0) : []
  }
  try {
    return JSON.parse(text)
  } catch (error) {
    console.warn(`⚠️ [FaceBiometrics] Gagal parsing embedding: ${error}`)
    return []
  }
}

/** One embedding for several pictures of a person. Those that are empty, or of another length, don't count. */
export function weightedMeanEmbedding(
  embeddings: readonly Embedding[],
  weights: readonly number[],
): number[] {
  const length = embeddings.find(each => each.length > 0)?.length ?? 0
  const sum = new Array<number>(length).fill(0)
  embeddings.forEach((embedding, index) => {
    if (embedding.length !== length) return
    embedding.forEach((value, at) => {
      sum[at] = (sum[at] ?? 0) + value * (weights[index] ?? 1)
    })
  })
  return toUnitLength(sum)
}

/**
 * Stands in for an embedding while the model is missing. It depends on the bytes alone and is like nobody's face,
 * so a scan ends as "not recognised". Never store it.
 */
export function pseudoEmbeddingFromBytes(bytes: Uint8Array): number[] {
  const window = 2 * Math.max(Math.floor(bytes.length / 384), 1)
  return toUnitLength(
    Array.from({ length: 192 }, (_, index) => {
      if (bytes.length === 0) return 0
      const start = (index * window) % bytes.length
      const part = bytes.subarray(start, start + window)
      const mean = part.reduce((sum, byte) => sum + (byte - 128) / 128, 0) / part.length
      return mean * Math.sin(((index + 1) * Math.PI) / 96)
    }),
  )
}

function toUnitLength(values: number[]): number[] {
  const length = Math.hypot(...values)
  return length > 0 ? values.map(value => value / length) : values
}
