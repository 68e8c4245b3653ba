import { settings } from '@/settings'

/** A product, or an amount that was typed. */
export interface KatalogItem {
  readonly id: string
  readonly name: string
  /** Whole rupiah. */
  readonly price: number
  readonly category: string
}

/** What every visit of the terminal begins with. */
export const builtInCatalogue: readonly KatalogItem[] = Object.entries(settings.goods)
  .flatMap(([category, items]) => items.map(([name, price]) => ({ name, price, category })))
  .map((item, index) => ({ id: `p${index + 1}`, ...item }))
