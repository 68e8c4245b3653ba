import { problemAfter } from '@/core/api/contract'
import type { KegiatanAbsensiModel } from '@/core/database'
import type { Container } from '@/core/state'
import { confirm, overlaysProvider } from '@/ui/overlays'
import { activityScheduleProvider } from './activity-schedule'
import { ensureOnlineForScheduleChange, refusalOf, showScheduleSnack } from './feedback'
import { KegiatanFormSheet } from './KegiatanFormSheet'

/** Without a `kegiatan` to edit, the form adds a new one. */
export function openKegiatanForm(container: Container, kegiatan: KegiatanAbsensiModel | null = null): void {
  void container.get(overlaysProvider.notifier).sheet(
    close => <KegiatanFormSheet kegiatan={kegiatan} close={close} />,
    // A tap beside it must not throw away what was typed.
    { label: kegiatan ? 'Edit Jadwal Kegiatan' : 'Tambah Jadwal Kegiatan', dismissible: false },
  )
}

export async function deleteKegiatan(container: Container, kegiatan: KegiatanAbsensiModel): Promise<void> {
  if (!(await ensureOnlineForScheduleChange(container))) return
  const isConfirmed = await confirm(container, {
    title: 'Hapus Jadwal Kegiatan',
    text: `Apakah Anda yakin ingin menghapus kegiatan "${kegiatan.namaKegiatan}"?`,
    cancel: 'Batal',
    confirm: 'Hapus',
    danger: true,
  })
  if (!isConfirmed) return
  const schedule = container.get(activityScheduleProvider.notifier)
  const problem = await schedule.delete(kegiatan).then(
    () => null,
    error =>
      problemAfter(error, () => schedule.isDeleted(kegiatan), {
        refused: refusalOf(error, 'Gagal menghapus kegiatan'),
      }),
  )
  const done = `Kegiatan "${kegiatan.namaKegiatan}" berhasil dihapus.`
  showScheduleSnack(container, problem ?? done, { isError: problem !== null })
  await schedule.loadKegiatanFromServer()
}
