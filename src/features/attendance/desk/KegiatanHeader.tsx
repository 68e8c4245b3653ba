import EventIcon from '@mui/icons-material/EventAvailable'
import { usePart } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './desk.module.css'

export function KegiatanHeader({ desk }: { desk: AttendanceDesk }) {
  const kegiatan = usePart(desk.shownAtom, state => state.selectedKegiatan)
  if (!kegiatan) {
    return (
      <p className={styles.noKegiatan} role="alert">
        Kegiatan tidak ditemukan atau tidak valid.
      </p>
    )
  }
  const { namaKegiatan, kategori, jamMulai, jamSelesai } = kegiatan
  return (
    <section className={styles.kegiatan}>
      <EventIcon aria-hidden />
      <div>
        <small>KEGIATAN AKTIF PRESENSI</small>
        <h2>{namaKegiatan}</h2>
        <p>
          {kategori.toUpperCase()} · {jamMulai}–{jamSelesai} WIB
        </p>
      </div>
      <Counts desk={desk} />
    </section>
  )
}

function Counts({ desk }: { desk: AttendanceDesk }) {
  const attendedCount = usePart(desk.shownAtom, state => state.attendedSantriIds.size)
  const waitingCount = usePart(desk.shownAtom, state => state.waitingCount)
  return (
    <p className={styles.counts}>
      <span>
        <strong>{attendedCount}</strong> sudah absen
      </span>
      <span data-waiting={waitingCount > 0}>
        {waitingCount > 0 ? (
          <>
            <strong>{waitingCount}</strong> menunggu dikirim
          </>
        ) : (
          'Semua terkirim'
        )}
      </span>
    </p>
  )
}
