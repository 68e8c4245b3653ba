import GavelIcon from '@mui/icons-material/GavelOutlined'
import ShieldIcon from '@mui/icons-material/ShieldOutlined'
import { useState } from 'react'
import { CardList, ListContent, ListMessage } from '@/ui/lists'
import { InfoNote } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useNotifier, useWatch } from '@/ui/state'
import { PelanggaranTodayCard } from './PelanggaranTodayCard'
import { todayPelanggaranProvider } from './records'
import { visiblePelanggaran } from './rules'

export function TodayTab() {
  const { value, isLoading, failure } = useWatch(todayPelanggaranProvider)
  const today = useNotifier(todayPelanggaranProvider)
  const [search, setSearch] = useState('')
  const visible = visiblePelanggaran(value ?? [], search)
  return (
    <PullToRefresh onRefresh={() => today.reload()}>
      <ScreenContent as="div">
        {value && (
          <InfoNote icon={<GavelIcon />} title={`Total Laporan Hari Ini: ${value.length} Pelanggaran`}>
            Ketertiban & Kedisiplinan · Hanya yang dicatat di perangkat ini
          </InfoNote>
        )}
        <SearchField label="Cari nama santri, kamar, atau pelanggaran..." text={search} onText={setSearch} />
        <ListContent
          count={visible.length}
          isLoading={isLoading}
          failure={failure && 'Catatan di perangkat ini tidak dapat dibuka.'}
          onRetry={() => void today.reload()}
          empty={
            <ListMessage
              icon={<ShieldIcon />}
              title={search.trim() ? 'Tidak Ada yang Cocok' : 'Belum Ada Pelanggaran yang Dicatat'}
              message="Daftar ini hanya memuat pelanggaran yang dicatat hari ini di perangkat ini."
            />
          }
        >
          <CardList label="Pelanggaran hari ini">
            {visible.map(record => (
              <PelanggaranTodayCard key={record.localId} record={record} />
            ))}
          </CardList>
        </ListContent>
      </ScreenContent>
    </PullToRefresh>
  )
}
