import ScheduleIcon from '@mui/icons-material/ScheduleOutlined'
import type { ReactNode } from 'react'
import { weekDays } from '@/core/time'
import { PickedEntry } from '@/ui/entries'
import { overlaysProvider } from '@/ui/overlays'
import { ChoiceChip } from '@/ui/pieces'
import { useNotifier } from '@/ui/state'
import { dayPresets, formatClockText, isSameDays, parseTimeOfDay, type TimeOfDay, toggleDay } from './form'
import styles from './form.module.css'
import { shortDay } from './rules'
import { TimePicker } from './TimePicker'

interface FieldProps<T> {
  value: T
  disabled: boolean
  onChange: (value: T) => void
}

export function TimeField({ label, value, disabled, onChange }: FieldProps<string> & { label: string }) {
  const overlays = useNotifier(overlaysProvider)
  const pickKegiatanTime = async () => {
    const chosen = await overlays.dialog<TimeOfDay>(
      close => <TimePicker title={label} initial={parseTimeOfDay(value)} close={close} />,
      { width: 360 },
    )
    if (chosen) onChange(formatClockText(chosen))
  }
  return (
    <PickedEntry
      label={`${label} *`}
      value={value}
      icon={<ScheduleIcon />}
      disabled={disabled}
      onPick={() => void pickKegiatanTime()}
    />
  )
}

interface DaysFieldProps {
  days: readonly string[]
  disabled: boolean
  onChange: (days: readonly string[]) => void
}

export function DaysField({ days, disabled, onChange }: DaysFieldProps) {
  return (
    <Choices title="Hari Pelaksanaan *">
      {dayPresets.map(preset => (
        <ChoiceChip
          key={preset.label}
          label={preset.label}
          selected={isSameDays(days, preset.days)}
          disabled={disabled}
          onClick={() => onChange(preset.days)}
        />
      ))}
      <div className={styles.days}>
        {weekDays.map(day => (
          <ChoiceChip
            key={day}
            label={shortDay(day)}
            selected={days.includes(day)}
            disabled={disabled}
            onClick={() => onChange(toggleDay(days, day))}
          />
        ))}
      </div>
    </Choices>
  )
}

const participants = [
  { value: 'SEMUA', label: 'Semua' },
  { value: 'PUTRA', label: 'Asrama Putra' },
  { value: 'PUTRI', label: 'Asrama Putri' },
]

export function ParticipantsField({ value, disabled, onChange }: FieldProps<string>) {
  return (
    <Choices title="Peserta / Asrama *">
      {participants.map(each => (
        <ChoiceChip
          key={each.value}
          label={each.label}
          selected={each.value === value}
          disabled={disabled}
          onClick={() => onChange(each.value)}
        />
      ))}
    </Choices>
  )
}

function Choices({ title, children }: { title: string; children: ReactNode }) {
  return (
    <fieldset className={styles.choices}>
      <legend>{title}</legend>
      {children}
    </fieldset>
  )
}
