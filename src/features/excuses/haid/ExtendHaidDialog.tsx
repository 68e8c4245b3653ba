import { useState } from 'react'
import type { JsonMap } from '@/core/json'
import { formatYmd, toWib, type WibTime } from '@/core/time'
import { NoteEntry } from '@/ui/entries'
import type { Close } from '@/ui/overlays'
import { DateField } from '../input/DateField'
import { ExtensionDialog } from '../input/ExtensionDialog'

interface ExtendHaidDialogProps {
  student: string
  proposed: WibTime
  limit: WibTime
  accent: string
  close: Close<JsonMap>
}

export function ExtendHaidDialog({ student, proposed, limit, accent, close }: ExtendHaidDialogProps) {
  const [end, setEnd] = useState(proposed)
  const [reason, setReason] = useState('')
  return (
    <ExtensionDialog
      title="Perpanjang Udzur Haid"
      student={student}
      accent={accent}
      onSave={() => close({ tanggalSelesai: formatYmd(end), alasanPerpanjangan: reason.trim() })}
      onCancel={() => close()}
    >
      <DateField
        label="Tgl Estimasi Selesai Baru"
        title="Pilih Tanggal Estimasi Selesai Baru"
        first={toWib()}
        last={limit}
        accent={accent}
        value={end}
        onChange={setEnd}
      />
      <NoteEntry
        label="Alasan Perpanjangan"
        placeholder="Wajib bila lebih dari 7 hari, mis. belum suci"
        value={reason}
        onChange={setReason}
      />
    </ExtensionDialog>
  )
}
