import CloudUploadIcon from '@mui/icons-material/CloudUploadOutlined'
import CameraIcon from '@mui/icons-material/PhotoCameraOutlined'
import { memo } from 'react'
import { formatWib } from '@/core/time'
import { PagingFooter } from '@/ui/lists'
import { overlaysProvider } from '@/ui/overlays'
import { useNotifier } from '@/ui/state'
import { isFilledValue, type RiwayatEntry } from './entries'
import { groupRiwayatEntries } from './filter'
import { hasPhoto } from './photos'
import { RiwayatDetailDialog } from './RiwayatDetailDialog'
import styles from './rows.module.css'
import { statusTone, toneStyle } from './tones'

interface RiwayatListProps {
  rows: readonly RiwayatEntry[]
  /** How many of them are shown. */
  limit: number
  loadingMore: boolean
  onLoadMore: () => void
}

export function RiwayatList({ rows, limit, loadingMore, onLoadMore }: RiwayatListProps) {
  const visible = rows.slice(0, limit)
  return (
    <>
      {groupRiwayatEntries(visible).map(group => (
        <section key={group.heading}>
          <h2 className={styles.heading}>{group.heading}</h2>
          <ul className={styles.rows}>
            {group.rows.map((row, index) => (
              <RiwayatRowCard key={row.id || index} row={row} />
            ))}
          </ul>
        </section>
      ))}
      <PagingFooter
        shownCount={visible.length}
        totalCount={rows.length}
        hasMore={visible.length < rows.length}
        isLoadingMore={loadingMore}
        onLoadMore={onLoadMore}
      />
    </>
  )
}

const RiwayatRowCard = memo(function RiwayatRowCard({ row }: { row: RiwayatEntry }) {
  const overlays = useNotifier(overlaysProvider)
  const { namaLengkap, namaKamar, namaKegiatan, status, synced } = row
  const time = formatWib(row.time, 'HH:mm')
  return (
    <li>
      <button
        type="button"
        className={styles.row}
        style={toneStyle(statusTone(status))}
        onClick={() =>
          overlays.dialog(close => <RiwayatDetailDialog row={row} close={close} />, {
            label: 'Detail Presensi',
          })
        }
      >
        <span className={styles.words}>
          <b>{namaLengkap}</b>
          <small>{[namaKamar, namaKegiatan].filter(isFilledValue).join(' · ')}</small>
        </span>
        {hasPhoto(row) && <CameraIcon titleAccess="Ada foto" />}
        {!synced && <CloudUploadIcon className={styles.waiting} titleAccess="Menunggu dikirim" />}
        <span className={styles.end}>
          <small>{time === '00:00' ? '-' : time}</small>
          <b>{status}</b>
        </span>
      </button>
    </li>
  )
})
