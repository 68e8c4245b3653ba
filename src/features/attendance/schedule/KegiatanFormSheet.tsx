import Button from '@mui/material/Button'
import CircularProgress from '@mui/material/CircularProgress'
import { type SubmitEvent, useState } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import type { Close } from '@/ui/overlays'
import { useContainer, useNotifier } from '@/ui/state'
import { SelectEntry, SheetTitle, TextEntry, useIsOpen } from '../pieces'
import { activityScheduleProvider } from './activity-schedule'
import { ensureOnlineForScheduleChange, reasonOf, showScheduleSnack } from './feedback'
import {
  categoryChoices,
  checkKegiatanForm,
  type FormProblems,
  type KegiatanForm,
  kegiatanFormOf,
} from './form'
import styles from './form.module.css'
import { DaysField, ParticipantsField, SwitchField, TimeField } from './form-fields'

interface KegiatanFormSheetProps {
  /** None for a new activity. */
  kegiatan: KegiatanAbsensiModel | null
  close: Close<never>
}

export function KegiatanFormSheet({ kegiatan, close }: KegiatanFormSheetProps) {
  const container = useContainer()
  const schedule = useNotifier(activityScheduleProvider)
  const isOpen = useIsOpen()
  const [form, setForm] = useState(() => kegiatanFormOf(kegiatan))
  const [problems, setProblems] = useState<FormProblems | null>(null)
  const [isSaving, setSaving] = useState(false)
  const change = (changed: Partial<KegiatanForm>) => {
    setForm(before => ({ ...before, ...changed }))
    setProblems(null)
  }

  async function saveKegiatanForm(event: SubmitEvent) {
    event.preventDefault()
    if (isSaving) return
    const found = checkKegiatanForm(form)
    setProblems(found)
    if (found || !(await ensureOnlineForScheduleChange(container))) return
    setSaving(true)
    try {
      await schedule.save(kegiatan, form)
    } catch (error) {
      const reason = reasonOf(error, 'Gagal menyimpan jadwal kegiatan')
      // Whoever has left the form still has to hear that nothing was saved.
      if (!isOpen.current) showScheduleSnack(container, reason, { isError: true })
      setSaving(false)
      setProblems({ whole: reason })
      return
    }
    close()
    showScheduleSnack(container, `Jadwal kegiatan berhasil ${kegiatan ? 'diperbarui' : 'ditambahkan'}.`)
    await schedule.loadKegiatanFromServer()
  }

  return (
    <form className={styles.form} noValidate onSubmit={saveKegiatanForm}>
      <SheetTitle
        title={kegiatan ? 'Edit Jadwal Kegiatan' : 'Tambah Jadwal Kegiatan'}
        disabled={isSaving}
        onClose={() => close()}
      />
      {problems?.whole && (
        <p className={styles.error} role="alert">
          {problems.whole}
        </p>
      )}
      <TextEntry
        label="Nama Kegiatan *"
        placeholder="Contoh: Shalat Maghrib, Mengaji Kitab"
        value={form.namaKegiatan}
        problem={problems?.namaKegiatan}
        inputProps={{ autoCapitalize: 'words' }}
        onChange={namaKegiatan => change({ namaKegiatan })}
      />
      <div className={styles.pair}>
        <SelectEntry
          label="Kategori *"
          value={form.kategori}
          options={categoryChoices(kegiatan)}
          disabled={isSaving}
          onChange={kategori => change({ kategori })}
        />
        <TextEntry
          label="Toleransi *"
          value={form.batasTerlambat}
          problem={problems?.batasTerlambat}
          endAdornment="mnt"
          inputProps={{ inputMode: 'numeric' }}
          onChange={text => change({ batasTerlambat: text.replace(/\D/g, '') })}
        />
      </div>
      <div className={styles.pair}>
        <TimeField
          label="Jam Mulai"
          value={form.jamMulai}
          disabled={isSaving}
          onChange={jamMulai => change({ jamMulai })}
        />
        <TimeField
          label="Jam Selesai"
          value={form.jamSelesai}
          disabled={isSaving}
          onChange={jamSelesai => change({ jamSelesai })}
        />
      </div>
      <DaysField days={form.hariAktif} disabled={isSaving} onChange={hariAktif => change({ hariAktif })} />
      <ParticipantsField value={form.peserta} disabled={isSaving} onChange={peserta => change({ peserta })} />
      <SwitchField
        label="Ini kegiatan shalat"
        note="Terlambat dihitung sejak tombol Shalat Dimulai ditekan."
        checked={form.isShalat}
        disabled={isSaving}
        onChange={isShalat => change({ isShalat })}
      />
      <SwitchField
        label="Bebas saat haid (shalat)"
        note="Centang khusus shalat. Kegiatan lain tetap wajib absen."
        checked={form.bebasHaid}
        disabled={isSaving}
        onChange={bebasHaid => change({ bebasHaid })}
      />
      <Button
        variant="contained"
        type="submit"
        disabled={isSaving}
        startIcon={isSaving && <CircularProgress size={18} color="inherit" aria-hidden />}
      >
        {isSaving ? 'Menyimpan...' : kegiatan ? 'Simpan Perubahan' : 'Simpan Kegiatan'}
      </Button>
    </form>
  )
}
