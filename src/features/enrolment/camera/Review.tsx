import BlurIcon from '@mui/icons-material/BlurOn'
import CheckIcon from '@mui/icons-material/Check'
import CloseIcon from '@mui/icons-material/Close'
import ShieldIcon from '@mui/icons-material/GppBadOutlined'
import CameraIcon from '@mui/icons-material/PhotoCameraOutlined'
import RefreshIcon from '@mui/icons-material/Refresh'
import VerifiedIcon from '@mui/icons-material/Verified'
import Button from '@mui/material/Button'
import type { SantriModel } from '@/core/database'
import { GlassButton } from '@/ui/camera'
import { confirm, useIsSettled } from '@/ui/overlays'
import { pageStackProvider } from '@/ui/pages'
import { useContainer, usePart } from '@/ui/state'
import { Picture } from '../Picture'
import type { CameraSlot } from '../samples'
import styles from './camera.module.css'
import type { CapturedPhoto, EnrollmentCapture } from './capture'
import { type ImageClarityEvaluation, LEAST_CLARITY } from './clarity'

interface ReviewProps {
  capture: EnrollmentCapture
  captured: CapturedPhoto
  student: SantriModel
  slot: CameraSlot
}

/** The photo as it was taken, to be used or taken again. */
export function Review({ capture, captured: { photo, clarity }, student, slot }: ReviewProps) {
  const container = useContainer()
  const isAccepted = usePart(capture.stateAtom, state => state.stage === 'accepted')
  // The second tap of a double tap on the shutter must not accept the photo.
  const isSettled = useIsSettled()
  const use = async () => {
    const pages = container.get(pageStackProvider.notifier)
    const { top } = pages
    const sample = await capture.acceptPhoto()
    if (sample && pages.top === top) pages.pop(sample)
    if (sample) return
    const isAgain = await confirm(container, {
      icon: <ShieldIcon />,
      title: 'Kualitas Foto Belum Lolos',
      text: <Shortcomings clarity={clarity} />,
      confirm: 'Ambil Ulang Foto',
      accent: '#dc2626',
    })
    if (isAgain) capture.retakePhoto()
  }
  return (
    <section className={styles.review} aria-label="Tinjau foto" inert={!isSettled || isAccepted}>
      <Picture photo={photo} label={`Foto ${student.nama}`} />
      <header>
        <GlassButton label="Tutup" icon={<CloseIcon />} onClick={() => capture.retakePhoto()} />
        <div>
          <h2>{student.nama}</h2>
          <p>{slot === 'slot3' ? 'Slot 3: Sampel Miring / Variasi' : 'Slot 2: Foto Hadap Depan'}</p>
        </div>
        <span className={styles.chip}>
          <CameraIcon />
          Non-Mirror
        </span>
      </header>
      <footer>
        <span className={styles.chip} style={{ color: clarity.ratingColor }}>
          {clarity.isBlurry ? <BlurIcon /> : <VerifiedIcon />}
          {`Kejelasan Foto: ${Math.trunc(clarity.percentage)}% • ${clarity.rating}`}
        </span>
        <Button variant="outlined" startIcon={<RefreshIcon />} onClick={() => capture.retakePhoto()}>
          Ambil Ulang
        </Button>
        <Button variant="contained" startIcon={<CheckIcon />} onClick={() => void use()}>
          Gunakan Foto
        </Button>
      </footer>
    </section>
  )
}

function Shortcomings({ clarity: { percentage, brightness, issues } }: { clarity: ImageClarityEvaluation }) {
  return (
    <div className={styles.shortcomings}>
      Foto biometrik harus tajam dan jelas agar absensi santri selalu akurat dan tidak tertolak:
      <ul>
        <li data-good={percentage >= LEAST_CLARITY}>
          • Skor Kejelasan: {percentage.toFixed(0)}% (Minimal {LEAST_CLARITY}%)
        </li>
        <li data-good={brightness >= 70 && brightness <= 185}>
          • Kecerahan: {brightness.toFixed(0)}/255 (Optimal: 70 - 185)
        </li>
        {issues.length > 0 && <li>Catatan: {issues.join(', ')}</li>}
      </ul>
    </div>
  )
}
