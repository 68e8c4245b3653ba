import PersonIcon from '@mui/icons-material/Person'
import type { ReactNode } from 'react'
import { readPhotoText } from '@/core/media'
import { CachedAvatar } from './CachedAvatar'
import styles from './photos.module.css'

/** 88 by 88; none when there is no usable photo, so that the caller shows its fallback. */
export function buildPhotoImage(photo: string | null | undefined, fallback: ReactNode): ReactNode {
  if (!readPhotoText(photo)) return null
  return (
    <CachedAvatar
      source={photo}
      placeholder={<span className={styles.centred}>{fallback}</span>}
      width={88}
      height={88}
    />
  )
}

/** A white person on a tint stands in for a missing photo: this lies on the profile's coloured header. */
export function buildStudentPhoto(photo: string | null | undefined): ReactNode {
  const isPath = readPhotoText(photo)?.kind === 'path'
  const placeholder = (
    <span className={styles.missing}>
      <PersonIcon style={{ fontSize: 44 }} />
    </span>
  )
  return (
    <span aria-hidden className={styles.profile}>
      <CachedAvatar source={isPath ? null : photo} placeholder={placeholder} width={92} height={92} />
    </span>
  )
}
