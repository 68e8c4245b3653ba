import { useState } from 'react'
import type { JsonMap } from '@/core/json'
import { formatYmd, toWib } from '@/core/time'
import { SelectEntry } from '@/ui/entries'
import type { Close } from '@/ui/overlays'
import { DateField } from '../input/DateField'
import { lastPickableDay } from '../input/days'
import { ExtensionDialog } from '../input/ExtensionDialog'
import { type proposedReturn, quarterHourOptions } from './duty'

interface ExtendTugasDialogProps {
  student: string
  proposed: ReturnType<typeof proposedReturn>
  accent: string
  close: Close<JsonMap>
}

export function ExtendTugasDialog({ student, proposed, accent, close }: ExtendTugasDialogProps) {
  const [day, setDay] = useState(proposed.returnDate)
  const [time, setTime] = useState(proposed.returnTime)
  const today = toWib()
  return (
    <ExtensionDialog
      title="Perpanjang Udzur Tugas"
      student={student}
      accent={accent}
      onSave={() => close({ tanggalKembali: formatYmd(day), ...(time && { jamKembali: time }) })}
      onCancel={() => close()}
    >
      <DateField
        label="Tgl Kembali Baru"
        title="Pilih Tanggal Kembali Baru"
        first={today}
        last={lastPickableDay(today)}
        accent={accent}
        value={day}
        onChange={setDay}
      />
      {time && (
        <SelectEntry
          label="Jam Kembali Baru"
          value={time}
          options={quarterHourOptions(time)}
          onChange={setTime}
        />
      )}
    </ExtensionDialog>
  )
}
