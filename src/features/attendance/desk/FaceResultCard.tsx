import { formatWib } from '@/core/time'
import { tintOf } from '@/ui/pieces'
import { useWatch } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './face-desk.module.css'
import { resultLooks } from './looks'
import { SantriPhoto } from './SantriPhoto'

/** Who was recognised and what came of it, beside the camera's picture. */
export function FaceResultCard({ desk }: { desk: AttendanceDesk }) {
  const state = useWatch(desk.stateAtom)
  const {
    showLastResultCard,
    lastScannedSantri: santri,
    lastResultTitle: title,
    lastResultTime: time,
  } = state
  if (!showLastResultCard || !santri || !title || !time) return null
  const { icon, colour } = resultLooks[title]
  const { heading, tint = colour } = faceLooks[title] ?? { heading: title.toUpperCase() }
  return (
    <section key={time.getTime()} className={styles.result} style={tintOf(tint)} aria-label="Hasil terakhir">
      <strong className={styles.outcome}>
        {icon}
        {heading}
      </strong>
      <div className={styles.santri}>
        <SantriPhoto santri={santri} />
        <div>
          <h2>{santri.nama}</h2>
          <p>{[`NIS: ${santri.noInduk}`, santri.kelas, santri.kamar].filter(Boolean).join('  •  ')}</p>
          {title === 'Belum Dibuka' && <p>{state.lastResultMessage}</p>}
          <p>Waktu: {formatWib(time, 'HH:mm:ss')} WIB</p>
        </div>
      </div>
    </section>
  )
}

const faceLooks: Readonly<Record<string, { heading: string; tint?: string }>> = {
  Hadir: { heading: 'BERHASIL HADIR' },
  'Sudah Absen': { heading: 'SUDAH ABSEN', tint: '#1565C0' },
}
