import BlockIcon from '@mui/icons-material/Block'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberRounded'
import Button from '@mui/material/Button'
import Select from '@mui/material/Select'
import { formatWib } from '@/core/time'
import { TextEntry } from '@/ui/entries'
import { ChoiceChip } from '@/ui/pieces'
import { useWatch } from '@/ui/state'
import { ChosenStudent } from './ChosenStudent'
import type { IzinKeluarGate } from './gate'
import styles from './gate.module.css'
import { durationText, estimateReturnTime, hasActiveIzinKeluar } from './rules'

const quickDurations = [30, 60, 120, 180]
const LONGEST = 300
const durations = Array.from({ length: LONGEST / 30 }, (_, index) => (index + 1) * 30)

export function GateForm({ gate }: { gate: IzinKeluarGate }) {
  const { student, reason, duration, isSaving, now } = useWatch(gate.stateAtom)
  const { value } = useWatch(gate.permits.stateAtom)
  const isOutAlready = hasActiveIzinKeluar(value?.active ?? [], student)
  const isComplete = student !== null && reason.trim() !== '' && !isOutAlready
  return (
    <section className={styles.form}>
      <header>
        <h2>Formulir Izin Keluar Santri</h2>
        <p className={styles.intro}>Catat santri keluar gerbang asrama</p>
      </header>
      <div className={styles.part}>
        <h3>Santri Terverifikasi Face ID *</h3>
        <ChosenStudent student={student} onPick={() => void gate.pickStudentByFace()} />
      </div>
      {isOutAlready && (
        <div className={styles.warning} role="alert">
          <WarningIcon />
          <p>
            <b>Santri Masih di Luar Pondok</b>
            Santri ini masih memiliki izin keluar yang aktif (belum kembali). Selesaikan kepulangan santri
            terlebih dahulu di tab "Aktif / Riwayat" sebelum membuat izin baru.
          </p>
        </div>
      )}
      <TextEntry
        label="Alasan Keluar *"
        placeholder="Misal: Belanja bulanan, Berobat, Ke ATM..."
        value={reason}
        disabled={isSaving}
        autoCapitalize="sentences"
        enterKeyHint="done"
        onChange={gate.writeReason}
      />
      <div className={styles.part}>
        <div className={styles.heading}>
          <h3>Durasi Izin & Estimasi Kembali *</h3>
          <span>Hari ini, {formatWib(now, 'dd MMM')}</span>
        </div>
        <div className={styles.chips}>
          {quickDurations.map(minutes => (
            <ChoiceChip
              key={minutes}
              label={durationText(minutes)}
              selected={duration === minutes}
              disabled={isSaving}
              onClick={() => gate.chooseDuration(minutes)}
            />
          ))}
        </div>
        <Select
          native
          value={duration}
          disabled={isSaving}
          inputProps={{ 'aria-label': 'Durasi izin' }}
          onChange={event => gate.chooseDuration(Number(event.target.value))}
        >
          {durations.map(minutes => (
            <option key={minutes} value={minutes}>
              Pilih Durasi: {durationText(minutes)}
              {minutes === LONGEST && ' (Maksimal)'}
            </option>
          ))}
        </Select>
        <p className={styles.estimate}>
          <span>Target Santri Harus Kembali:</span>
          <b>Pukul {formatWib(estimateReturnTime(now, duration), 'HH:mm')} WIB (Hari ini)</b>
          <span>Durasi: {durationText(duration)}</span>
        </p>
      </div>
      <Button
        variant="contained"
        fullWidth
        className={styles.submit}
        disabled={!isComplete}
        loading={isSaving}
        startIcon={isOutAlready ? <BlockIcon /> : <CheckIcon />}
        onClick={() => void gate.createIzinKeluar()}
      >
        {isOutAlready ? 'SANTRI BELUM KEMBALI' : 'IZINKAN SANTRI KELUAR'}
      </Button>
    </section>
  )
}
