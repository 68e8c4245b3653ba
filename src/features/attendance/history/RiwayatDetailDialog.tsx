import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import FaceIcon from '@mui/icons-material/FaceOutlined'
import NoPhotoIcon from '@mui/icons-material/NoPhotographyOutlined'
import ZoomInIcon from '@mui/icons-material/ZoomIn'
import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import { type ReactNode, useMemo } from 'react'
import { formatWib } from '@/core/time'
import type { Close } from '@/ui/overlays'
import { CachedAvatar, showPhoto } from '@/ui/photos'
import { useContainer } from '@/ui/state'
import styles from './detail.module.css'
import type { RiwayatEntry } from './entries'
import { photoOf, similarityLabel } from './photos'
import { statusTone, toneStyle, tones } from './tones'

export function RiwayatDetailDialog({ row, close }: { row: RiwayatEntry; close: Close<never> }) {
  const { namaLengkap, namaKamar, namaKegiatan, status, verificationMethod, faceSimilarity, synced } = row
  const isFace = verificationMethod === 'FACE' || faceSimilarity !== null
  return (
    <div className={styles.detail}>
      <h2>
        {isFace ? <FaceIcon /> : <BadgeIcon />}
        Detail Presensi
      </h2>
      <ScanPhoto row={row} isFace={isFace} />
      <h3>{namaLengkap}</h3>
      <p>
        Kamar: {namaKamar || '-'} • {namaKegiatan}
      </p>
      <dl>
        {buildDetailLine('Waktu Scan', formatWib(row.time, 'dd MMM yyyy, HH:mm:ss'))}
        {buildDetailLine('Status', status, statusTone(status))}
        {buildDetailLine('Metode', verificationMethod, isFace ? tones.face : tones.card)}
        {faceSimilarity !== null &&
          buildDetailLine('Kemiripan Wajah', similarityLabel(faceSimilarity), tones.face)}
        {synced
          ? buildDetailLine('Status Sinkron', 'Sudah Sinkron', tones.sent)
          : buildDetailLine('Status Sinkron', 'Belum Sinkron', tones.waiting)}
      </dl>
      <DialogActions>
        <Button onClick={() => close()}>Tutup</Button>
      </DialogActions>
    </div>
  )
}

/** A value with a tone stands in a badge. */
function buildDetailLine(label: string, value: string, tone?: Parameters<typeof toneStyle>[0]) {
  return (
    <div>
      <dt>{label}</dt>
      <dd className={tone && styles.badge} style={tone && toneStyle(tone)}>
        {value}
      </dd>
    </div>
  )
}

function ScanPhoto({ row, isFace }: { row: RiwayatEntry; isFace: boolean }) {
  const container = useContainer()
  const photo = useMemo(() => photoOf(row), [row])
  const missing = (caption: string): ReactNode => (
    <span className={styles.missing}>
      <NoPhotoIcon />
      {isFace ? caption : 'Tidak ada foto scan'}
    </span>
  )
  if (!photo) return <div className={styles.photo}>{missing('Foto tidak tersedia')}</div>
  return (
    <button
      type="button"
      className={styles.photo}
      aria-label="Perbesar foto"
      onClick={() =>
        showPhoto(container, { photo, title: row.namaLengkap, text: `${row.namaKegiatan} • ${row.status}` })
      }
    >
      <CachedAvatar source={photo} placeholder={missing('Memuat / tidak tersedia')} />
      <span className={styles.enlarge}>
        <ZoomInIcon />
        Perbesar
      </span>
    </button>
  )
}
