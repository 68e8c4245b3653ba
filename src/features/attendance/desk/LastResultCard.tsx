import BadgeIcon from '@mui/icons-material/BadgeOutlined'
import BedIcon from '@mui/icons-material/BedOutlined'
import HomeIcon from '@mui/icons-material/HomeOutlined'
import type { ReactNode } from 'react'
import { formatWib } from '@/core/time'
import { tintOf } from '@/ui/pieces'
import { usePart } from '@/ui/state'
import type { AttendanceDesk } from './attendance-desk'
import styles from './last-result.module.css'
import { resultLooks } from './looks'
import { SantriPhoto } from './SantriPhoto'

/** The last outcome, for the operator; the next one replaces it. */
export function LastResultCard({ desk }: { desk: AttendanceDesk }) {
  const title = usePart(desk.shownAtom, state => state.lastResultTitle)
  const santri = usePart(desk.shownAtom, state => state.lastScannedSantri)
  const message = usePart(desk.shownAtom, state => state.lastResultMessage)
  const time = usePart(desk.shownAtom, state => state.lastResultTime)
  if (!title || !time) return null

  const { label, icon, colour } = resultLooks[title]
  const clock = formatWib(time, 'HH:mm:ss')
  if (!santri) {
    return (
      <section
        key={time.getTime()}
        className={styles.unknown}
        style={tintOf(colour)}
        aria-label="Hasil terakhir"
      >
        <span className={styles.icon} aria-hidden>
          {icon}
        </span>
        <div>
          <strong>{label}</strong>
          <p>{message}</p>
          <small>Pukul {clock} WIB</small>
        </div>
      </section>
    )
  }
  return (
    <section key={time.getTime()} className={styles.known} style={tintOf(colour)} aria-label="Hasil terakhir">
      <header>
        {icon}
        <strong>{label}</strong>
        <span>
          {clock} <small>WIB</small>
        </span>
      </header>
      <div className={styles.santri}>
        <SantriPhoto santri={santri} />
        <div>
          <h3>{santri.nama}</h3>
          <Detail icon={<BadgeIcon />} label="NIS" value={santri.noInduk} />
          <Detail icon={<BedIcon />} label="Kamar" value={santri.kamar} />
          <Detail icon={<HomeIcon />} label="Alamat" value={santri.alamat || '-'} />
        </div>
      </div>
    </section>
  )
}

function Detail({ icon, label, value }: { icon: ReactNode; label: string; value: string }) {
  return (
    <p>
      {icon}
      <span>
        {label}: <b>{value}</b>
      </span>
    </p>
  )
}
