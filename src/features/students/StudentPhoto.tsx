import FullscreenIcon from '@mui/icons-material/Fullscreen'
import type { SantriModel } from '@/core/database'
import type { Container } from '@/core/state'
import { CachedAvatar, showPhoto } from '@/ui/photos'
import { useContainer } from '@/ui/state'
import { initialsAvatar, santriInitials } from './helpers'
import styles from './photo.module.css'

/** A tap enlarges the photo, to compare it with the person who stands there. */
export function StudentPhoto({ student, size }: { student: SantriModel; size: number }) {
  const container = useContainer()
  return (
    <button
      type="button"
      className={styles.photo}
      style={{ width: size, height: size }}
      aria-label={`Foto ${student.nama}`}
      onClick={() => openStudentPhotoViewer(container, student)}
    >
      <span className={styles.picture}>
        <CachedAvatar
          source={student.fotoUrl}
          placeholder={initialsAvatar(santriInitials(student.nama), size)}
        />
      </span>
      <FullscreenIcon className={styles.badge} />
    </button>
  )
}

function openStudentPhotoViewer(container: Container, student: SantriModel): void {
  const { fotoUrl, nama, noInduk, kamar, kelas } = student
  const details = [kamar, kelas].filter(Boolean).join(' • ')
  showPhoto(container, {
    photo: fotoUrl,
    title: nama,
    text: `NIS: ${noInduk}${details && `  •  ${details}`}`,
    placeholder: initialsAvatar(santriInitials(nama), 140),
  })
}
