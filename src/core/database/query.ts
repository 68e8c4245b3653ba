import type { Collection } from './collection'
import type { Condition, Step } from './conditions'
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
    const conditions = this.#conditions()
    const range = bestRange(this.collection.model, conditions)
    const answered = conditions.length === (range ? 1 : 0)
    return answered ? this.collection.countRange(range) : (await this.all()).length
  }

  async values<K extends keyof T>(field: K): Promise<T[K][]> {
    return (await this.all()).map(record => record[field])
  }

  delete(): Promise<void> {
    return this.collection.write(async () => {
      const records = await this.all()
      await this.collection.delete(...records.map(record => record.id))
    })
  }

  #conditions(): Condition<T>[] {
    return this.steps.filter(step => 'matches' in step)
  }
}
