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
            Ketertiban & Kedisiplinan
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
              title="Tidak Ada Pelanggaran Hari Ini"
              message="Ketertiban asrama santri berjalan dengan baik."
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
