import CheckIcon from '@mui/icons-material/Check'
import EventNoteIcon from '@mui/icons-material/EventNoteOutlined'
import MenuBookIcon from '@mui/icons-material/MenuBookOutlined'
import MosqueIcon from '@mui/icons-material/MosqueOutlined'
import RestaurantIcon from '@mui/icons-material/RestaurantOutlined'
import ScheduleIcon from '@mui/icons-material/ScheduleOutlined'
import SchoolIcon from '@mui/icons-material/SchoolOutlined'
import { useEffect, useRef } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import { IconTile } from '@/ui/pieces'
import styles from './picker.module.css'

interface ActivityCardProps {
  kegiatan: KegiatanAbsensiModel
  status: 'AKTIF' | 'SELESAI' | null
  selected: boolean
  onSelect: () => void
}

export function ActivityCard({ kegiatan, status, selected, onSelect }: ActivityCardProps) {
  const { namaKegiatan, kategori, jamMulai, jamSelesai, batasTerlambat } = kegiatan
  const CategoryIcon = activityCategoryIcon(kategori)
  const card = useRef<HTMLLabelElement>(null)
  // In the evening the running activity stands far down in the list.
  useEffect(() => {
    if (selected) card.current?.scrollIntoView({ block: 'nearest' })
  }, [selected])
  return (
    <label ref={card} className={styles.card} data-status={status}>
      <input type="radio" name="kegiatan" checked={selected} onChange={onSelect} />
      <span className={styles.cardIcon}>
        <IconTile>
          <CategoryIcon />
        </IconTile>
        <span className={styles.check}>
          <CheckIcon />
        </span>
      </span>
      <span className={styles.cardText}>
        <span className={styles.cardName}>
          <b>{namaKegiatan}</b>
          {status && <span className={styles.badge}>{status}</span>}
        </span>
        <span className={styles.cardTime}>
          <ScheduleIcon />
          <span>
            {jamMulai} - {jamSelesai} WIB • Toleransi {batasTerlambat} mnt
          </span>
        </span>
      </span>
    </label>
  )
}

function activityCategoryIcon(kategori: string) {
  const names = kategori.toLowerCase()
  if (/shalat|subuh|maghrib/.test(names)) return MosqueIcon
  if (/mengaji|qur/.test(names)) return MenuBookIcon
  if (/kelas|madrasah|sekolah/.test(names)) return SchoolIcon
  return names.includes('makan') ? RestaurantIcon : EventNoteIcon
}
