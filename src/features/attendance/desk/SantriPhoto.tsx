import type { SantriModel } from '@/core/database'
import { CachedAvatar } from '@/ui/photos'
import styles from './desk.module.css'

/** "AF" for Ahmad Fauzan. */
const initialsOf = (name: string) =>
  name
    .trim()
    .split(' ')
    .slice(0, 2)
    .map(word => Array.from(word)[0]?.toUpperCase() ?? '')
    .join('')

/** The parent's style sets the size. */
export function SantriPhoto({ santri }: { santri: SantriModel }) {
  return (
    <span className={styles.photo} aria-hidden>
      <CachedAvatar source={santri.fotoUrl} placeholder={initialsOf(santri.nama)} obeysDataSaver />
    </span>
  )
}
