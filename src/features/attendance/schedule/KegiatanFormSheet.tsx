import Button from '@mui/material/Button'
import { type SubmitEvent, useEffect, useRef, useState } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import { enterSavesNothing, ProblemBox, SelectEntry, TextEntry } from '@/ui/entries'
import { type Close, SheetTitle, useIsOpen } from '@/ui/overlays'
import { SwitchRow } from '@/ui/pieces'
import { useContainer, useNotifier } from '@/ui/state'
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
import { DaysField, ParticipantsField, TimeField } from './form-fields'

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
  const entries = useRef<HTMLFormElement>(null)
  // The form is longer than a phone: whoever presses the button at its end does not see its beginning.
  useEffect(() => {
    if (problems) entries.current?.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
  }, [problems])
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
      void schedule.loadKegiatanFromServer()
      return
    }
    close()
    showScheduleSnack(container, `Jadwal kegiatan berhasil ${kegiatan ? 'diperbarui' : 'ditambahkan'}.`)
    await schedule.loadKegiatanFromServer()
  }

  return (
    <>
      <SheetTitle
        title={kegiatan ? 'Edit Jadwal Kegiatan' : 'Tambah Jadwal Kegiatan'}
        disabled={isSaving}
        onClose={() => close()}
      />
      <form
        ref={entries}
        className={styles.form}
        noValidate
        onKeyDown={enterSavesNothing}
        onSubmit={saveKegiatanForm}
      >
        <TextEntry
          label="Nama Kegiatan *"
          placeholder="Contoh: Shalat Maghrib, Mengaji Kitab"
          value={form.namaKegiatan}
          problem={problems?.namaKegiatan}
          autoCapitalize="words"
          disabled={isSaving}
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
            end="mnt"
            inputMode="numeric"
            enterKeyHint="done"
            disabled={isSaving}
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
        <ParticipantsField
          value={form.peserta}
          disabled={isSaving}
          onChange={peserta => change({ peserta })}
        />
        <div>
          <SwitchRow
            title="Ini kegiatan shalat"
            text="Terlambat dihitung sejak tombol Shalat Dimulai ditekan."
            checked={form.isShalat}
            disabled={isSaving}
            onChange={isShalat => change({ isShalat })}
          />
          <SwitchRow
            title="Bebas saat haid (shalat)"
            text="Centang khusus shalat. Kegiatan lain tetap wajib absen."
            checked={form.bebasHaid}
            disabled={isSaving}
            onChange={bebasHaid => change({ bebasHaid })}
          />
        </div>
        {problems?.whole && <ProblemBox text={problems.whole} />}
        <Button variant="contained" type="submit" loading={isSaving} loadingPosition="start">
          {isSaving ? 'Menyimpan...' : kegiatan ? 'Simpan Perubahan' : 'Simpan Kegiatan'}
        </Button>
      </form>
    </>
  )
}
