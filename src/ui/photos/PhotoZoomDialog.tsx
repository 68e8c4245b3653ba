import CloseIcon from '@mui/icons-material/Close'
import IconButton from '@mui/material/IconButton'
import type { ReactNode } from 'react'
import type { Container } from '@/core/state'
import { overlaysProvider } from '../overlays'
import { CachedAvatar } from './CachedAvatar'
import { ZoomArea } from './ZoomArea'
import styles from './zoom.module.css'

interface ZoomedPhoto {
  photo: string | null | undefined
  title: string
  text: string
  /** Shown when there is no photo. */
  placeholder?: ReactNode
}

/** Shows a photo large, to compare a face with the person at the desk. */
export function showPhoto(container: Container, zoomed: ZoomedPhoto): void {
  void container
    .get(overlaysProvider.notifier)
    .dialog(close => <PhotoZoomDialog {...zoomed} close={close} />, { label: zoomed.title, width: 720 })
}

function PhotoZoomDialog({
  photo,
  title,
  text,
  placeholder = 'Foto tidak tersedia',
  close,
}: ZoomedPhoto & { close: () => void }) {
  return (
    <div className={styles.dialog}>
      <header>
        <div className={styles.words}>
          <h2>{title}</h2>
          <p>{text}</p>
        </div>
        <IconButton color="inherit" aria-label="Tutup" onClick={close}>
          <CloseIcon />
        </IconButton>
      </header>
      <ZoomArea>
        <CachedAvatar
          source={photo}
          fit="contain"
          placeholder={<span className={styles.missing}>{placeholder}</span>}
        />
      </ZoomArea>
    </div>
  )
}
