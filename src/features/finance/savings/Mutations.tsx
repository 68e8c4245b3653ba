import OutgoingIcon from '@mui/icons-material/NorthEast'
import IncomingIcon from '@mui/icons-material/SouthWest'
import SwapIcon from '@mui/icons-material/SwapHoriz'
import type { ReactNode } from 'react'
import { formatRupiah } from '@/core/numbers'
import { FilterTiles, FoundRecords, PeriodChips, useFoundRows } from '@/ui/found-records'
import { CardList, keysOf } from '@/ui/lists'
import styles from '../finance.module.css'
import { MutationCard, mutationColours } from './MutationCard'
import {
  filterMutasi,
  hitungTotalMutasi,
  isFilterAktif,
  type MutasiFilter,
  type MutasiTabunganModel,
  noFilter,
} from './mutasi'

interface MutationsProps {
  accountCard: ReactNode
  mutations: readonly MutasiTabunganModel[]
  filter: MutasiFilter
  onFilter: (filter: MutasiFilter) => void
}

export function Mutations({ accountCard, mutations, filter, onFilter }: MutationsProps) {
  const now = new Date()
  // The totals count both kinds, even while one of them filters the list.
  const counted = filterMutasi(mutations, { ...filter, jenis: 'semua' }, now)
  const { countMasuk, masuk, countKeluar, keluar } = hitungTotalMutasi(counted)
  const found = useFoundRows(filterMutasi(counted, { jenis: filter.jenis }, now), filter)
  const keys = keysOf(found.rows)
  return (
    <>
      <div className={styles.group}>
        {accountCard}
        <section className={styles.card} aria-label="Total mutasi">
          <FilterTiles
            tiles={[
              {
                key: 'masuk',
                label: `Total Masuk (${countMasuk})`,
                value: formatRupiah(masuk),
                color: mutationColours.masuk,
                icon: <IncomingIcon />,
              },
              {
                key: 'keluar',
                label: `Total Keluar (${countKeluar})`,
                value: formatRupiah(keluar),
                color: mutationColours.keluar,
                icon: <OutgoingIcon />,
              },
            ]}
            chosen={filter.jenis === 'semua' ? null : filter.jenis}
            onChoose={jenis => onFilter({ ...filter, jenis: jenis ?? 'semua' })}
            hint="Ketuk Total Masuk atau Total Keluar untuk menyaring mutasi."
          />
        </section>
      </div>
      <FoundRecords
        label="Riwayat Mutasi"
        noun="mutasi"
        found={found}
        totalCount={mutations.length}
        search={{
          label: 'Cari keterangan atau nomor transaksi...',
          text: filter.search,
          onText: search => onFilter({ ...filter, search }),
        }}
        isFiltering={isFilterAktif(filter)}
        onReset={() => onFilter(noFilter)}
        filters={
          <PeriodChips
            title="Pilih Rentang Tanggal Mutasi"
            period={filter}
            onPeriod={period => onFilter({ ...filter, ...period })}
          />
        }
        heading="Riwayat Mutasi"
        empty={{
          icon: <SwapIcon />,
          none: 'Belum ada transaksi tabungan.',
          noneFound: 'Tidak ada mutasi yang sesuai filter.',
        }}
      >
        <CardList label="Riwayat Mutasi">
          {found.rows.map((mutation, index) => (
            <MutationCard key={keys[index]} mutation={mutation} />
          ))}
        </CardList>
      </FoundRecords>
    </>
  )
}
