import ShieldIcon from '@mui/icons-material/GppGoodOutlined'
import WalkIcon from '@mui/icons-material/TransferWithinAStation'
import { dayWindow } from '@/core/time'
import { CardList, ListMessage, RefreshFailure, SyncedContent } from '@/ui/lists'
import { ChoiceChip, IconTile } from '@/ui/pieces'
import { SearchField } from '@/ui/search-field'
import { useWatch } from '@/ui/state'
import type { IzinKeluarGate } from './gate'
import styles from './gate.module.css'
import { IzinKeluarCard } from './IzinKeluarCard'
import { downloaded, useKnownPermits } from './known-permits'
import { type GateFilter, visibleIzinKeluar } from './rules'

const filters: [value: GateFilter, label: string][] = [
  ['ALL', 'Semua'],
  ['AKTIF', 'Masih di Luar'],
  ['SELESAI', 'Sudah Kembali'],
]

export function GateList({ gate }: { gate: IzinKeluarGate }) {
  const { search, filter, now, isBehind } = useWatch(gate.stateAtom)
  const { value, isLoading, failure } = useWatch(gate.permits.stateAtom)
  const permits = value ? visibleIzinKeluar(value, filter, search) : []
  return (
    <>
      <Summary gate={gate} now={now} />
      <div className={styles.search}>
        <SearchField text={search} onText={gate.searchFor} label="Cari nama santri atau kamar..." />
        <div className={styles.chips}>
          {filters.map(([each, label]) => (
            <ChoiceChip
              key={each}
              label={label}
              selected={filter === each}
              onClick={() => gate.chooseFilter(each)}
            />
          ))}
        </div>
      </div>
      <div>
        {isBehind && (
          <RefreshFailure
            message="Data dari perangkat lain belum dapat dimuat."
            onRetry={() => void gate.loadIzinKeluarLists()}
          />
        )}
        <SyncedContent
          modules={downloaded}
          count={permits.length}
          isLoading={isLoading}
          failure={failure && 'Catatan di perangkat ini tidak dapat dibuka.'}
          onRetry={() => void gate.permits.reload()}
          empty={
            <ListMessage
              icon={<WalkIcon />}
              title="Belum Ada Data Izin Keluar"
              message="Tarik ke bawah untuk memperbarui data"
            />
          }
        >
          <CardList label="Izin keluar">
            {permits.map(permit => (
              <IzinKeluarCard key={permit.localId} permit={permit} now={now} gate={gate} />
            ))}
          </CardList>
        </SyncedContent>
      </div>
    </>
  )
}

function Summary({ gate, now }: { gate: IzinKeluarGate; now: Date }) {
  const known = useKnownPermits(gate)
  if (!known) return null
  const { start, end } = dayWindow(now)
  const today = known.exitTimes.filter(time => time >= start && time < end)
  return (
    <section className={styles.summary}>
      <IconTile>
        <ShieldIcon />
      </IconTile>
      <p>
        <small>Status Keamanan Santri</small>
        Santri Masih di Luar: {known.active.length} Santri (Total hari ini: {today.length})
      </p>
    </section>
  )
}
