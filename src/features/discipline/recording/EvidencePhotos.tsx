import CloseIcon from '@mui/icons-material/Close'
import CameraIcon from '@mui/icons-material/PhotoCameraOutlined'
import GalleryIcon from '@mui/icons-material/PhotoLibraryOutlined'
import type { Container } from '@/core/state'
import type { PhotoSource } from '@/platform/photos'
import { ChoiceSheet } from '@/ui/choice-sheet'
import { keysOf } from '@/ui/lists'
import { overlaysProvider } from '@/ui/overlays'
import { Strip } from '@/ui/pieces'
import { useContainer, useWatch } from '@/ui/state'
import { useSteadyRows } from '@/ui/steady-rows'
import styles from './recording.module.css'
import { MAX_PHOTOS } from './rules'
import type { ViolationForm } from './violation-form'

const LABEL = `Foto Bukti Kejadian (Maksimal ${MAX_PHOTOS}, Opsional)`

export function EvidencePhotos({ form }: { form: ViolationForm }) {
  const container = useContainer()
  const { photos } = useWatch(form.stateAtom)
  const keys = keysOf(photos)
  const list = useSteadyRows<HTMLUListElement>()
  const add = async () => {
    const source = await choosePhotoSource(container)
    if (source) await form.pickEvidencePhoto(source)
  }
  return (
    <div className={styles.entry}>
      <b>{LABEL}</b>
      <Strip ref={list} label="Foto bukti">
        {photos.map((photo, index) => (
          <div key={keys[index]} className={styles.photo}>
            <img src={photo} alt={`Foto ${index + 1}`} />
            <button
              type="button"
              aria-label={`Hapus foto ${index + 1}`}
              onClick={() => form.removeEvidencePhoto(index)}
            >
              <CloseIcon />
            </button>
          </div>
        ))}
        {photos.length < MAX_PHOTOS && (
          <button type="button" className={styles.add} onClick={add}>
            <CameraIcon />
            Tambah Foto
            <small>
              ({photos.length}/{MAX_PHOTOS})
            </small>
          </button>
        )}
      </Strip>
    </div>
  )
}

const choosePhotoSource = (container: Container): Promise<PhotoSource | undefined> =>
  container
    .get(overlaysProvider.notifier)
    .sheet<PhotoSource>(close => <PhotoSourceSheet close={close} />, { label: 'Tambah Foto' })

const PhotoSourceSheet = ({ close }: { close: (source: PhotoSource) => void }) => (
  <ChoiceSheet<PhotoSource | null>
    title="Tambah Foto"
    choices={[
      { value: 'camera', label: 'Ambil Foto dari Kamera', icon: <CameraIcon /> },
      { value: 'gallery', label: 'Pilih dari Galeri', icon: <GalleryIcon /> },
    ]}
    current={null}
    close={source => source && close(source)}
  />
)
