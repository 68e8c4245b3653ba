import CloudDoneIcon from '@mui/icons-material/CloudDoneOutlined'
import CloudUploadIcon from '@mui/icons-material/CloudUploadOutlined'
import HistoryIcon from '@mui/icons-material/History'
import RefreshIcon from '@mui/icons-material/Refresh'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import IconButton from '@mui/material/IconButton'
import Tooltip from '@mui/material/Tooltip'
import { type CSSProperties, useState } from 'react'
import type { AbsensiModel } from '@/core/database'
import type { Container } from '@/core/state'
import { formatWib } from '@/core/time'
import { type Close, overlaysProvider, SheetTitle } from '@/ui/overlays'
import { pageStackProvider, routeTableProvider } from '@/ui/pages'
import { usePart, useWatch } from '@/ui/state'
import { lockLandscape, releaseLandscape } from './full-screen'
import { lookOf } from './looks'
import styles from './multi-face.module.css'
import type { MultiFaceDesk } from './multi-face-desk'
import { recordedForKegiatan } from './rules'

const HISTORY = '/absensi/riwayat'
const ROWS = 10

export async function showRecorded(container: Container, desk: MultiFaceDesk): Promise<void> {
  // Only the database knows which records have been sent since.
  void desk.refresh()
  const wantsHistory = await container
    .get(overlaysProvider.notifier)
    .sheet<boolean>(close => <RecordedSheet desk={desk} close={close} />, { label: 'Tercatat' })
  if (!wantsHistory) return
  await releaseLandscape(container)
  const stack = container.get(pageStackProvider.notifier)
  const page = stack.top
  await stack.push(HISTORY)
  // Whoever went from the history to another page needs no full screen.
  if (stack.top !== page) return
  await lockLandscape(container)
  await desk.refresh()
}

function RecordedSheet({ desk, close }: { desk: MultiFaceDesk; close: Close<boolean> }) {
  const kegiatan = usePart(desk.activities.stateAtom, state => state.selectedKegiatan)
  const todayRecords = usePart(desk.stateAtom, state => state.todayRecords)
  const mayLookBack = useWatch(routeTableProvider).allows(HISTORY)
  const [limit, setLimit] = useState(ROWS)
  const [isRefreshing, setRefreshing] = useState(false)
  const records = recordedForKegiatan(todayRecords, kegiatan?.serverId)
  const shown = records.slice(0, limit)
  const refresh = async () => {
    setRefreshing(true)
    await desk.fetchRecordedFromServer()
    setRefreshing(false)
  }
  return (
    <>
      <SheetTitle title={`Tercatat (${records.length})`} onClose={() => close()}>
        {kegiatan && (
          <Tooltip title="Segarkan Data Server">
            <span>
              <IconButton aria-label="Segarkan Data Server" disabled={isRefreshing} onClick={refresh}>
                {isRefreshing ? <CircularProgress size={20} /> : <RefreshIcon />}
              </IconButton>
            </span>
          </Tooltip>
        )}
      </SheetTitle>
      <div className={styles.recorded}>
        <header>
          <span>{kegiatan?.namaKegiatan}</span>
          {mayLookBack && (
            <Button startIcon={<HistoryIcon />} onClick={() => close(true)}>
              Semua Riwayat
            </Button>
          )}
        </header>
        {records.length === 0 && <p>Belum ada santri yang tercatat pada kegiatan ini.</p>}
        <ul>
          {shown.map(record => (
            <RecordedRow key={record.localId} record={record} />
          ))}
        </ul>
        {shown.length < records.length && (
          <Button variant="outlined" onClick={() => setLimit(limit + ROWS)}>
            Tampilkan Lebih ({shown.length} dari {records.length})
          </Button>
        )}
      </div>
    </>
  )
}

function RecordedRow({ record }: { record: AbsensiModel }) {
  const { namaSantri, namaKamar, waktuScan, status, faceSimilarity, synced } = record
  const time = `${formatWib(waktuScan, 'HH:mm')} WIB`
  const similarity = faceSimilarity !== null && `${Math.round(faceSimilarity)}%`
  const { colour, icon } = lookOf(status)
  return (
    <li style={{ '--status': colour } as CSSProperties}>
      {icon}
      <div>
        <b>{namaSantri.trim() || 'Santri'}</b>
        <small>{[namaKamar.trim() || '-', time, similarity].filter(Boolean).join(' • ')}</small>
      </div>
      <span className={styles.status}>{status}</span>
      {synced ? (
        <CloudDoneIcon titleAccess="Terkirim" />
      ) : (
        <CloudUploadIcon className={styles.waiting} titleAccess="Menunggu dikirim" />
      )}
    </li>
  )
}
