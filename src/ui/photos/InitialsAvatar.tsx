import PersonIcon from '@mui/icons-material/Person'
import { readPhotoText, resolveMediaUrl, serverRoot } from '@/core/media'
import { CachedAvatar } from './CachedAvatar'
import styles from './photos.module.css'

interface InitialsAvatarProps {
  photoUrl: string | null | undefined
  name: string
  size: number
  color: string
}

/** The signed-in person's photo, or the first letter of the name. The caller makes it round. */
export function InitialsAvatar({ photoUrl, name, size, color }: InitialsAvatarProps) {
  const trimmed = name.trim()
  const initial = /^\d*$/.test(trimmed) ? null : firstLetter(trimmed)
  const fallback = (
    <span
      aria-hidden
      className={styles.initials}
      style={{
        width: size,
        height: size,
        color,
        background: `color-mix(in srgb, ${color} 15%, transparent)`,
        fontSize: 0.38 * size,
      }}
    >
      {initial ?? <PersonIcon style={{ fontSize: 0.55 * size }} />}
    </span>
  )
  return <CachedAvatar source={ownPhoto(photoUrl)} placeholder={fallback} width={size} height={size} />
}

/** Profile photos have addresses beside the API's, not below it. */
function ownPhoto(photoUrl: string | null | undefined): string | null | undefined {
  const photo = readPhotoText(photoUrl)
  const liesBesideApi = photo?.kind === 'path' && !photo.text.startsWith('/api/')
  return liesBesideApi ? resolveMediaUrl(photo.text, serverRoot()) : photoUrl
}

/** "?" for an empty name. */
export const firstLetter = (name: string): string => Array.from(name)[0]?.toUpperCase() ?? '?'
