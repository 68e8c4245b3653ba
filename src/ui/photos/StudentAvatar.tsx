import { CachedAvatar } from './CachedAvatar'
import styles from './photos.module.css'

interface StudentAvatarProps {
  photo: string | null | undefined
  initial: string
  size: number
}

export function StudentAvatar({ photo, initial, size }: StudentAvatarProps) {
  return (
    <span aria-hidden className={styles.student} style={{ width: size, height: size, fontSize: 0.38 * size }}>
      <CachedAvatar source={photo} placeholder={initial} />
    </span>
  )
}
