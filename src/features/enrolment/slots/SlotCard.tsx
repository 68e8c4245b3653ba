import AccountIcon from '@mui/icons-material/AccountCircleOutlined'
import AddPhotoIcon from '@mui/icons-material/AddAPhotoOutlined'
import CheckIcon from '@mui/icons-material/CheckCircle'
import CloseIcon from '@mui/icons-material/Close'
import FaceIcon from '@mui/icons-material/FaceOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import VerifiedIcon from '@mui/icons-material/Verified'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import type { ReactNode } from 'react'
import { type ImageClarityEvaluation, LEAST_CLARITY } from '../camera/clarity'
import { Picture } from '../Picture'
import type { CameraSlot, SlotName } from '../samples'
import type { SlotSample } from './face-slots'
import styles from './slots.module.css'

interface SlotLook {
  readonly label: string
  readonly filled: string
  readonly empty: string
  readonly icon: ReactNode
  readonly title: string
  readonly hint: string
}

const looks: Record<SlotName, SlotLook> = {
  slot1: {
    label: 'Slot 1',
    filled: 'Foto Profil DB',
    empty: 'Foto Profil DB',
    icon: <AccountIcon />,
    title: 'Foto Profil DB',
    hint: 'Slot masih kosong',
  },
  slot2: {
    label: 'Slot 2',
    filled: 'Sampel Slot 2',
    empty: 'Target Perekaman',
    icon: <FaceIcon />,
    title: 'Target Perekaman',
    hint: 'Kamera siap merekam',
  },
  slot3: {
    label: 'Slot 3',
    filled: 'Sampel Slot 3',
    empty: 'Sampel Tambahan',
    icon: <AddPhotoIcon />,
    title: 'Klik untuk Ambil',
    hint: 'Opsional (Peci/Miring)',
  },
}

interface SlotCardProps {
  slot: SlotName
  sample: SlotSample | undefined
  /** A photo may still come. */
  isLoading: boolean
  isLocked: boolean
  onCapture: (slot: CameraSlot) => void
  onRemove: (slot: CameraSlot) => void
}

export function SlotCard({ slot, sample, isLoading, isLocked, onCapture, onRemove }: SlotCardProps) {
  const { label, filled, empty, icon, title, hint } = looks[slot]
  return (
    <li className={styles.slot} data-filled={sample !== undefined} data-target={slot === 'slot2' && !sample}>
      <b>{label}</b>
      <span className={styles.caption}>{sample ? filled : empty}</span>
      <div className={styles.picture}>
        {sample ? (
          <Picture photo={sample.photo} label={`${label}: ${filled}`} />
        ) : isLoading ? (
          <CircularProgress size={24} aria-label={`Memuat ${label}`} />
        ) : (
          <>
            {icon}
            <strong>{title}</strong>
            <small>{hint}</small>
          </>
        )}
        <span className={styles.badges}>
          {sample && slot === 'slot1' && <span>Foto DB</span>}
          {sample?.clarity && <ClarityBadge clarity={sample.clarity} />}
        </span>
        {sample && slot === 'slot1' && <CheckIcon className={styles.known} />}
        {sample && slot !== 'slot1' && (
          <button
            type="button"
            className={styles.remove}
            aria-label={`Hapus foto ${label}`}
            disabled={isLocked}
            onClick={() => onRemove(slot)}
          >
            <CloseIcon />
          </button>
        )}
      </div>
      {slot === 'slot1' ? (
        <span className={styles.state}>{sample ? 'Tersedia' : 'Kosong'}</span>
      ) : (
        <Button
          size="small"
          variant={sample ? 'text' : 'outlined'}
          disabled={isLocked}
          aria-label={`${sample ? 'Ganti Foto' : 'Ambil Foto'} ${label}`}
          onClick={() => onCapture(slot)}
        >
          {sample ? 'Ganti Foto' : 'Ambil Foto'}
        </Button>
      )}
    </li>
  )
}

function ClarityBadge({ clarity: { percentage, ratingColor } }: { clarity: ImageClarityEvaluation }) {
  return (
    <span style={{ color: ratingColor }}>
      {percentage >= LEAST_CLARITY ? <VerifiedIcon /> : <InfoIcon />}
      {percentage.toFixed(0)}%
    </span>
  )
}
