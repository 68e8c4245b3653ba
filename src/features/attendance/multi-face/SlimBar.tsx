import BackIcon from '@mui/icons-material/ArrowBack'
import ArrowDownIcon from '@mui/icons-material/ArrowDropDown'
import SwitchCameraIcon from '@mui/icons-material/CameraswitchOutlined'
import ChecklistIcon from '@mui/icons-material/Checklist'
import FlashOffIcon from '@mui/icons-material/FlashOff'
import FlashOnIcon from '@mui/icons-material/FlashOn'
import CircularProgress from '@mui/material/CircularProgress'
import { faceCameraProvider } from '@/core/camera'
import { GlassButton } from '@/ui/camera'
import { pageStackProvider, useIsOnTop } from '@/ui/pages'
import { useContainer, useNotifier, usePart, useWatch } from '@/ui/state'
import { PrayerSessionPanel } from '../prayer'
import styles from './multi-face.module.css'
import type { MultiFaceDesk } from './multi-face-desk'
import { chooseKegiatan } from './pick-kegiatan'
import { showRecorded } from './RecordedSheet'
import { kegiatanPhase } from './rules'

export function SlimBar({ desk }: { desk: MultiFaceDesk }) {
  const stack = useNotifier(pageStackProvider)
  const container = useContainer()
  const kegiatan = usePart(desk.activities.stateAtom, state => state.selectedKegiatan)
  const count = usePart(desk.stateAtom, state => state.attendedSantriIds.size)
  const isOnTop = useIsOnTop()
  return (
    <header className={styles.bar}>
      <GlassButton label="Kembali" icon={<BackIcon />} onClick={() => stack.back('/')} />
      <KegiatanSelector desk={desk} />
      {kegiatan?.isShalat && (
        <PrayerSessionPanel key={kegiatan.serverId} prayer={desk.prayerOf(kegiatan.serverId)} compact />
      )}
      <button type="button" className={styles.count} onClick={() => void showRecorded(container, desk)}>
        <ChecklistIcon />
        {count} Tercatat
      </button>
      {isOnTop && <CameraButtons />}
    </header>
  )
}

function KegiatanSelector({ desk }: { desk: MultiFaceDesk }) {
  const container = useContainer()
  const kegiatan = usePart(desk.activities.stateAtom, state => state.selectedKegiatan)
  const now = usePart(desk.stateAtom, state => state.now)
  const phase = kegiatan && kegiatanPhase(kegiatan, now)
  return (
    <button
      type="button"
      className={styles.kegiatan}
      data-phase={phase}
      aria-haspopup="dialog"
      onClick={() => void chooseKegiatan(container, desk)}
    >
      <span>
        <b>{kegiatan?.namaKegiatan ?? 'Pilih Kegiatan'}</b>
        {kegiatan && (
          <small>
            {kegiatan.jamMulai}–{kegiatan.jamSelesai}
            {phase === 'over' && ' • Selesai'}
            {phase === 'ahead' && ' • Belum mulai'}
          </small>
        )}
      </span>
      <ArrowDownIcon />
    </button>
  )
}

/** Only for the page on top, because watching the camera keeps it on. */
function CameraButtons() {
  const { stage, canSwitch, isMirrored, isTorchOn, camera: running } = useWatch(faceCameraProvider)
  const camera = useNotifier(faceCameraProvider)
  return (
    <>
      {canSwitch && (
        <GlassButton
          label="Ganti Kamera"
          icon={stage === 'starting' ? <CircularProgress size={20} color="inherit" /> : <SwitchCameraIcon />}
          onClick={() => void camera.switchCamera()}
        />
      )}
      {!isMirrored && running?.hasTorch && (
        <GlassButton
          label="Lampu Kilat"
          icon={isTorchOn ? <FlashOnIcon /> : <FlashOffIcon />}
          isOn={isTorchOn}
          onClick={() => void camera.toggleTorch()}
        />
      )}
    </>
  )
}
