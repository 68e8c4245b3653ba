import type { Collection } from './collection'
import type { Condition, Range, Step } from './conditions'
import { bestRange } from './indexes'
import type { Row, Stored } from './stored'

/** Reads nothing until it is run. Without an order it gives the records as they were first stored. */
export class Query<T extends Row> {
  constructor(
    private readonly collection: Collection<T>,
    private readonly steps: readonly Step<T>[],
  ) {}

  async all(): Promise<Stored<T>[]> {
    const conditions = this.#conditions()
    const orders = this.steps.filter(step => 'compare' in step)
    const isBrief = this.steps.some(step => 'isBrief' in step)
    const records = await this.collection.readRange(bestRange(this.collection.model, conditions), isBrief)
    return records
      .filter(record => conditions.every(each => each.matches(record)))
      .sort((a, b) => {
        for (const order of orders) {
          const difference = order.compare(a, b)
          if (difference) return difference
        }
        return a.id - b.id
      })
  }

  async first(): Promise<Stored<T> | null> {
    return (await this.all())[0] ?? null
  }

  async count(): Promise<number> {
    const exact = this.#exactRange()
    return exact ? this.collection.countRange(exact.range) : (await this.all()).length
  }

  async ids(): Promise<number[]> {
    const exact = this.#exactRange()
    return exact ? this.collection.idsInRange(exact.range) : (await this.all()).map(record => record.id)
  }

  async values<K extends keyof T>(field: K): Promise<T[K][]> {
    return (await this.all()).map(record => record[field])
  }

  delete(): Promise<void> {
    return this.collection.write(async () => {
      await this.collection.delete(await this.ids())
    })
  }

  #conditions(): Condition<T>[] {
    return this.steps.filter(step => 'matches' in step)
  }

  /** The range that holds these records and no others; without one they have to be read. */
  #exactRange(): { range: Range | undefined } | null {
    const conditions = this.#conditions()
    const range = bestRange(this.collection.model, conditions)
    return conditions.length === (range ? 1 : 0) ? { range } : null
  }
}
