import { memo, useState } from 'react'
import type { AbsensiModel } from '@/core/database'
import { formatWib } from '@/core/time'
import { PagingFooter } from '@/ui/lists'
import { usePart } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './today.module.css'

/** A desk stays open for a thousand scans: the page must not grow with them. */
const ROWS = 20

export function TodayList({ desk }: { desk: AttendanceDesk }) {
  const records = usePart(desk.shownAtom, state => state.todayRecords)
  const [limit, setLimit] = useState(ROWS)
  const shown = records.slice(0, limit)
  return (
    <section className={styles.today} aria-labelledby="today">
      <header>
        <h2 id="today">Absensi Hari Ini</h2>
        <span>{records.length} santri</span>
      </header>
      {records.length === 0 ? (
        <p className={styles.empty}>Belum ada absensi hari ini</p>
      ) : (
        <ul>
          {shown.map(record => (
            <TodayRow key={record.localId} record={record} />
          ))}
        </ul>
      )}
      {records.length > ROWS && (
        <PagingFooter
          shownCount={shown.length}
          totalCount={records.length}
          hasMore={shown.length < records.length}
          isLoadingMore={false}
          onLoadMore={() => setLimit(limit + ROWS)}
        />
      )}
    </section>
  )
}

const TodayRow = memo(function TodayRow({ record }: { record: AbsensiModel }) {
  const { namaSantri, namaKamar, namaKegiatan, status, waktuScan } = record
  return (
    <li className={styles.row} data-present={status === 'Hadir'}>
      <div>
        <strong>{namaSantri}</strong>
        <small>{[namaKamar, namaKegiatan].filter(Boolean).join(' · ')}</small>
      </div>
      <div className={styles.status}>
        <span>{status}</span>
        <time>{formatWib(waktuScan, 'HH:mm')}</time>
      </div>
    </li>
  )
})
