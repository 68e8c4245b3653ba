import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import type { Close } from '@/ui/overlays'
import { CachedAvatar } from '@/ui/photos'
import type { RiwayatEntry } from './entries'
import { ZoomArea } from './ZoomArea'
import styles from './zoom.module.css'

interface PhotoZoomDialogProps {
  row: RiwayatEntry
  photo: string
  close: Close<never>
}

export function PhotoZoomDialog({ row, photo, close }: PhotoZoomDialogProps) {
  return (
    <div className={styles.dialog}>
      <header>
        <div className={styles.words}>
          <h2>{row.namaLengkap}</h2>
          <p>
            {row.namaKegiatan} • {row.status}
          </p>
        </div>
        <IconButton color="inherit" aria-label="Tutup" onClick={() => close()}>
          <CloseIcon />
        </IconButton>
      </header>
      <ZoomArea>
        <CachedAvatar
          source={photo}
          fit="contain"
          placeholder={<span className={styles.missing}>Foto tidak tersedia</span>}
        />
      </ZoomArea>
    </div>
  )
}
