/*
 * Lists what currently applies to a student, such as leave, illness or a duty, as coloured tiles.
 * The status record is first turned into one tile for each possible condition, then those that do
 * not apply are filtered out. If nothing remains, a single tile says so, which means that the list
 * is never empty.
 */
import DutyIcon from '@mui/icons-material/BusinessCenterOutlined'
import PresentIcon from '@mui/icons-material/CheckCircleOutlined'
import ExitIcon from '@mui/icons-material/DoorFrontOutlined'
import HomeIcon from '@mui/icons-material/HouseOutlined'
import SickIcon from '@mui/icons-material/SickOutlined'
import HaidIcon from '@mui/icons-material/WaterDropOutlined'
import type { ReactNode } from 'react'
import type { StatusSaatIni } from '@/core/student-profile'
import { tintOf } from '../pieces'
import { profileDate } from './profile-date'
import styles from './student-profile.module.css'

interface StatusTile {
  /**
   * Decides only whether the tile is kept; it is not drawn.
   */
  readonly isActive: boolean
  readonly title: string
  /**
   * Left out where the title says enough. React then draws nothing after it.
   */
  readonly detail?: string
  readonly icon: ReactNode
  readonly color: string
}

/**
 * The order here is the order on the display. Details are worked out for inactive conditions too,
 * before the filter runs, so profileDate has to cope with whatever date an inactive one holds.
 * Titles must differ, as they serve as the keys of the list.
 */
const tilesOf = (status: StatusSaatIni): StatusTile[] => [
  {
    isActive: status.izinKeluarAktif,
    title: 'Izin keluar',
    detail: `Sedang keluar, kembali ${profileDate(status.izinKeluarKembaliPada)}`,
    icon: <ExitIcon />,
    color: '#B45309',
  },
  {
    isActive: status.izinPulangAktif,
    title: 'Izin pulang',
    detail: `Sedang pulang, kembali ${profileDate(status.izinPulangKembaliPada)}`,
    icon: <HomeIcon />,
    color: '#1565C0',
  },
  {
    isActive: status.sakitAktif,
    title: 'Sakit',
    detail: `Sedang sakit, sampai ${profileDate(status.sakitSampai)}`,
    icon: <SickIcon />,
    color: '#C62828',
  },
  { isActive: status.sedangHaid, title: 'Sedang haid', icon: <HaidIcon />, color: '#C2185B' },
  {
    isActive: status.tugasAktif,
    title: 'Tugas pesantren',
    detail: status.tugasNama ?? '-',
    icon: <DutyIcon />,
    color: '#00796B',
  },
]

/**
 * Put in after the filter, so its isActive has no effect and is there to satisfy the type.
 */
const nothingSpecial: StatusTile = {
  isActive: true,
  title: 'Tidak ada status aktif',
  icon: <PresentIcon />,
  color: '#2E7D32',
}

/** Whatever keeps the student from being where the others are. */
export function CurrentStatus({ status }: { status: StatusSaatIni }) {
  // Several conditions can hold at once: a student who is ill and has a duty gets two tiles, Sakit
  // before Tugas pesantren.
  const active = tilesOf(status).filter(({ isActive }) => isActive)
  return (
    <ul className={styles.statuses} aria-label="Status saat ini">
      {(active.length > 0 ? active : [nothingSpecial]).map(({ title, detail, icon, color }) => (
        <li key={title} style={tintOf(color)}>
          {icon}
          <span>
            <b>{title}</b>
            {detail}
          </span>
        </li>
      ))}
    </ul>
  )
}
