import { formatYmd, toWib, type WibTime } from '@/core/time'
import { SelectEntry, TextEntry } from '@/ui/entries'
import { SwitchRow } from '@/ui/pieces'
import { DateField } from '../input/DateField'
import { firstPickableDay, lastPickableDay } from '../input/days'
import styles from '../input/input.module.css'
import type { FieldsProps } from '../input/kind'
import { dutyDurationText, quarterHourOptions } from './duty'

export interface TugasForm {
  readonly jenisTugas: string
  readonly lokasi: string
  readonly penanggungJawab: string
  readonly departDate: WibTime
  readonly returnDate: WibTime
  readonly allDay: boolean
  readonly departTime: string
  readonly returnTime: string
}

export const tugasFormFrom = (today: WibTime): TugasForm => ({
  jenisTugas: '',
  lokasi: '',
  penanggungJawab: '',
  departDate: today,
  returnDate: today,
  allDay: true,
  departTime: '08:00',
  returnTime: '11:00',
})

export const tugasBody = (form: TugasForm) => ({
  jenisTugas: form.jenisTugas.trim(),
  lokasi: form.lokasi.trim(),
  tanggalBerangkat: formatYmd(form.departDate),
  tanggalKembali: formatYmd(form.returnDate),
  ...(!form.allDay && { jamBerangkat: form.departTime, jamKembali: form.returnTime }),
  penanggungJawab: form.penanggungJawab.trim(),
})

export function DutyTexts({ form, change, problemOf }: FieldsProps<TugasForm>) {
  return (
    <>
      <TextEntry
        label="Jenis / Nama Tugas *"
        placeholder="Misal: Delegasi Lomba, Pengabdian..."
        value={form.jenisTugas}
        problem={problemOf('jenisTugas')}
        autoCapitalize="words"
        onChange={jenisTugas => change({ jenisTugas })}
      />
      <TextEntry
        label="Lokasi Tugas *"
        placeholder="Misal: Surabaya, Gedung Utama..."
        value={form.lokasi}
        problem={problemOf('lokasi')}
        autoCapitalize="words"
        onChange={lokasi => change({ lokasi })}
      />
      <div className={styles.afterTimes}>
        <TextEntry
          label="Penanggung Jawab / Pendamping *"
          placeholder="Nama Ustadz / Pengurus..."
          value={form.penanggungJawab}
          problem={problemOf('penanggungJawab')}
          autoCapitalize="words"
          onChange={penanggungJawab => change({ penanggungJawab })}
        />
      </div>
    </>
  )
}

export function DutyTimes({ form, change, accent }: FieldsProps<TugasForm>) {
  const { departDate, returnDate, allDay, departTime, returnTime } = form
  const calendar = { first: firstPickableDay, last: lastPickableDay(toWib()), accent }
  const duration = dutyDurationText(form)
  return (
    <>
      <div className={styles.pair}>
        <DateField
          {...calendar}
          label="Tgl Berangkat *"
          value={departDate}
          onChange={day => change({ departDate: day, ...(returnDate < day && { returnDate: day }) })}
        />
        <DateField
          {...calendar}
          label="Tgl Kembali *"
          value={returnDate}
          onChange={day => change({ returnDate: day })}
        />
      </div>
      <div className={styles.times}>
        <SwitchRow
          title="Seharian"
          text="Matikan untuk mengisi jam tugas"
          checked={allDay}
          onChange={isOn => change({ allDay: isOn })}
        />
        {!allDay && (
          <div className={styles.pair}>
            <SelectEntry
              label="Berangkat"
              value={departTime}
              options={quarterHourOptions(departTime)}
              onChange={time => change({ departTime: time })}
            />
            <SelectEntry
              label="Kembali"
              value={returnTime}
              options={quarterHourOptions(returnTime)}
              onChange={time => change({ returnTime: time })}
            />
          </div>
        )}
        <p className={styles.duration} data-wrong={!duration} role="status">
          {duration ? `Durasi: ${duration}` : 'Waktu kembali harus setelah berangkat'}
        </p>
      </div>
    </>
  )
}
