import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import AddIcon from '@mui/icons-material/PersonAddAltOutlined'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { TextEntry } from '@/ui/entries'
import { FormCard } from '@/ui/pieces'
import { ScreenContent } from '@/ui/screen'
import { useNotifier } from '@/ui/state'
import { guestBookProvider } from './guest-book'
import { type GuestEntries, isComplete } from './guests'

const nobody: GuestEntries = { name: '', purpose: '', student: '' }

export function GuestForm({ onSaved }: { onSaved: () => void }) {
  const guestBook = useNotifier(guestBookProvider)
  const [entries, setEntries] = useState(nobody)
  const [isSaving, setSaving] = useState(false)
  const entry = (field: keyof GuestEntries) => ({
    value: entries[field],
    onChange: (text: string) => setEntries({ ...entries, [field]: text }),
  })
  const save = async () => {
    setSaving(true)
    const isStored = await guestBook.registerGuest(entries)
    setSaving(false)
    if (!isStored) return
    setEntries(nobody)
    onSaved()
  }
  return (
    <ScreenContent as="div">
      <FormCard icon={<AddIcon />} title="Form Catat Tamu Baru" text="Catat detail kunjungan tamu pesantren">
        <TextEntry label="Nama Tamu *" placeholder="Masukkan nama lengkap tamu..." {...entry('name')} />
        <TextEntry
          label="Keperluan Kunjungan *"
          placeholder="Misal: Menjenguk santri, rapat wali murid..."
          {...entry('purpose')}
        />
        <TextEntry
          label="Nama Santri yang Dikunjungi (Opsional)"
          placeholder="Ketik nama santri jika berkunjung..."
          {...entry('student')}
        />
        <Button
          variant="contained"
          startIcon={<CheckIcon />}
          loading={isSaving}
          loadingPosition="start"
          disabled={!isComplete(entries)}
          onClick={save}
        >
          CATAT TAMU MASUK
        </Button>
      </FormCard>
    </ScreenContent>
  )
}
