/** A product, or an amount that was typed. */
export interface KatalogItem {
  readonly id: string
  readonly name: string
  /** Whole rupiah. */
  readonly price: number
  readonly category: string
}

const products: Readonly<Record<string, readonly (readonly [name: string, price: number])[]>> = {
  KANTIN: [
    ['Nasi Goreng Telur', 10_000],
    ['Roti Bakar Coklat', 7_000],
    ['Es Teh Manis Jumbo', 3_000],
    ['Susu UHT Ultra', 6_000],
  ],
  KOPERASI: [
    ['Buku Tulis SiDu', 5_000],
    ['Bolpoin Pilot Hitam', 3_000],
    ['Kitab Fathul Qorib', 35_000],
    ['Sabun Lifebuoy', 4_000],
  ],
  LAUNDRY: [
    ['Cuci Kiloan (1kg)', 8_000],
    ['Cuci Sprei', 15_000],
  ],
  FOTOKOPI: [
    ['Fotokopi A4 (Lembar)', 500],
    ['Print Hitam Putih A4', 1_000],
    ['Jilid Hardcover', 15_000],
    ['Jilid Spiral', 8_000],
  ],
  KLINIK: [
    ['Paracetamol 500mg', 5_000],
    ['Minyak Kayu Putih', 12_000],
    ['Plester Band-Aid', 1_500],
    ['Obat Batuk Syrup', 18_000],
  ],
}

/** What every visit of the terminal begins with. */
export const builtInCatalogue: readonly KatalogItem[] = Object.entries(products)
  .flatMap(([category, items]) => items.map(([name, price]) => ({ name, price, category })))
  .map((item, index) => ({ id: `p${index + 1}`, ...item }))
