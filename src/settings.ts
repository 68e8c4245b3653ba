/** Everything that a school sets for itself. The values here are those of the demo school. */
export interface SchoolSettings {
  /** As it stands at sign-in, on letters and in the installed app's full name. */
  schoolName: string
  /** Address of the school's REST server: "https://…", or one that begins with "/" on the page's own host. */
  apiBaseUrl: string
  /** What an Android host's certificate check accepts; a plain browser relies on its own check. */
  certificates: {
    apiHostName: string
    institutionDomain: string
    sha256Fingerprints: string[]
    issuerMarkers: string[]
  }
  /** Firebase web configuration and VAPID key. Without it push is off, and nothing else is. */
  push: { config: Record<string, string>; vapidKey: string } | null
  /** Where the version document and the download page of the Android application lie. */
  downloadHost: string
  /** Further hosts from which photos may be loaded, as "https://…". */
  photoHosts: string[]
  /** Accounts to which guardians transfer. */
  bankAccounts: { bank: string; number: string; holder: string }[]
  /** Stands before a student's number in the number of their virtual account at BSI. Null when there are none. */
  virtualAccountPrefix: string | null
  /** The school's own QRIS code, as a picture on the page's host, and the name printed on it. */
  qris: { name: string; picture: string } | null
  /** What the cashier's terminal offers, by the kind of shop, with prices in whole rupiah. */
  goods: Record<string, [name: string, price: number][]>
}

export const settings: SchoolSettings = {
  schoolName: 'Pondok Pesantren Selvagra',
  apiBaseUrl: '/api/',
  certificates: {
    apiHostName: 'localhost',
    institutionDomain: 'localhost',
    sha256Fingerprints: [],
    issuerMarkers: [],
  },
  push: null,
  downloadHost: '',
  photoHosts: [],
  bankAccounts: [
    { bank: 'Bank Syariah Indonesia (BSI)', number: '000000000001', holder: 'Pondok Pesantren Selvagra' },
    { bank: 'Bank Mandiri', number: '000000000002', holder: 'Pondok Pesantren Selvagra' },
  ],
  virtualAccountPrefix: '0000',
  qris: { name: 'Pondok Pesantren Selvagra', picture: '/assets/images/qris_demo.svg' },
  goods: {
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
  },
}
