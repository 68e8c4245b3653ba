import CheckIcon from '@mui/icons-material/Check'
import FaceIcon from '@mui/icons-material/FaceRetouchingNaturalOutlined'
import LightbulbIcon from '@mui/icons-material/LightbulbOutlined'
import LocationIcon from '@mui/icons-material/LocationOnOutlined'
import WarningIcon from '@mui/icons-material/WarningAmber'
import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { textOr } from '@/core/json'
import type { Close } from '@/ui/overlays'
import { IconTile, InfoNote } from '@/ui/pieces'
import { useWatch } from '@/ui/state'
import { LEAST_CLARITY } from '../camera/clarity'
import { type CameraSlot, slotNames } from '../samples'
import type { FaceSlots } from './face-slots'
import { SlotCard } from './SlotCard'
import styles from './slots.module.css'

export function FaceSlotSheet({ slots, close }: { slots: FaceSlots; close: Close<CameraSlot> }) {
  const { stage, samples, isLacking } = useWatch(slots.stateAtom)
  const { nama, noInduk, kelas, kamar, alamat } = slots.student
  const profileClarity = samples.slot1?.clarity?.percentage ?? LEAST_CLARITY
  const isSaving = stage === 'saving'
  const save = async () => {
    if (await slots.save()) close()
  }
  return (
    <div className={styles.sheet}>
      <header>
        <IconTile>
          <FaceIcon />
        </IconTile>
        <div>
          <h2>{nama}</h2>
          <p>{`NIS: ${noInduk} • Kelas: ${kelas} • Kamar: ${kamar}`}</p>
        </div>
      </header>
      <InfoNote icon={<LocationIcon />} title="Alamat Santri">
        {textOr(alamat)}
      </InfoNote>
      <ul className={styles.slots} aria-label="Slot foto wajah">
        {slotNames.map(slot => (
          <SlotCard
            key={slot}
            slot={slot}
            sample={samples[slot]}
            isLoading={stage === 'loading'}
            isLocked={isSaving}
            onCapture={close}
            onRemove={removed => slots.empty(removed)}
          />
        ))}
      </ul>
      {isLacking && (
        <InfoNote icon={<WarningIcon style={{ color: '#d97706' }} />}>
          Foto wajah yang sudah terdaftar belum dapat dimuat dari server. Jika Anda menyimpan sekarang, foto
          lama yang tidak tampil di sini akan hilang.
        </InfoNote>
      )}
      {profileClarity < LEAST_CLARITY && (
        <InfoNote icon={<LightbulbIcon style={{ color: '#d97706' }} />}>
          Pas foto Slot 1 (Web) kurang tajam ({profileClarity.toFixed(0)}%). Disarankan melengkapi foto Slot 2
          & Slot 3 lewat kamera HP ini agar absensi santri selalu akurat.
        </InfoNote>
      )}
      <footer>
        <Button variant="outlined" disabled={isSaving} onClick={() => close()}>
          Batal
        </Button>
        <Button
          variant="contained"
          disabled={stage !== 'ready' || Object.keys(samples).length === 0}
          startIcon={isSaving ? <CircularProgress size={18} color="inherit" aria-hidden /> : <CheckIcon />}
          onClick={() => void save()}
        >
          {isSaving ? 'Menyimpan...' : 'Simpan'}
        </Button>
      </footer>
    </div>
  )
}
