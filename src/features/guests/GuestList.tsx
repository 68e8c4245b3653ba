import GuestsIcon from '@mui/icons-material/PeopleAltOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import { useState } from 'react'
import { CardList, ListMessage, SyncedContent } from '@/ui/lists'
import { ChoiceChip, InfoNote, Strip } from '@/ui/pieces'
import { PullToRefresh } from '@/ui/pull-to-refresh'
import { ScreenContent } from '@/ui/screen'
import { SearchField } from '@/ui/search-field'
import { useNotifier, useWatch } from '@/ui/state'
import { GuestCard } from './GuestCard'
import { guestBookProvider } from './guest-book'
import { type GuestFilter, visibleGuests } from './guests'

const filters: readonly [GuestFilter, string][] = [
  ['ALL', 'Semua'],
  ['AKTIF', 'Sedang Berkunjung'],
  ['SELESAI', 'Sudah Keluar'],
]

export function GuestList() {
  const { value, isLoading, failure } = useWatch(guestBookProvider)
  const guestBook = useNotifier(guestBookProvider)
  const [filter, setFilter] = useState<GuestFilter>('ALL')
  const [search, setSearch] = useState('')
  const visible = value ? visibleGuests(value, filter, search) : []
  return (
    <PullToRefresh onRefresh={() => guestBook.loadGuestBook()}>
      <ScreenContent as="div">
        {value && (
          <InfoNote icon={<GuestsIcon />} title="Kunjungan Tamu Pesantren">
            Tamu Sedang Berkunjung: {value.inside.length} Orang
          </InfoNote>
        )}
        <SearchField label="Cari nama tamu, keperluan, atau santri..." text={search} onText={setSearch} />
        <Strip label="Status kunjungan">
          {filters.map(([each, label]) => (
            <ChoiceChip key={each} label={label} selected={each === filter} onClick={() => setFilter(each)} />
          ))}
        </Strip>
        <SyncedContent
          modules={['guests']}
          count={visible.length}
          isLoading={isLoading}
          failure={failure && 'Buku tamu di perangkat ini tidak dapat dibuka.'}
          onRetry={() => void guestBook.loadGuestBook()}
          empty={
            <ListMessage
              icon={<PersonIcon />}
              title="Belum Ada Kunjungan Tamu"
              message="Tarik ke bawah untuk memperbarui data"
            />
          }
        >
          <CardList label="Tamu">
            {visible.map(guest => (
              <GuestCard key={guest.localId} guest={guest} />
            ))}
          </CardList>
        </SyncedContent>
      </ScreenContent>
    </PullToRefresh>
  )
}
