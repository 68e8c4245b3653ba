import DeleteIcon from '@mui/icons-material/DeleteOutlined'
import EditIcon from '@mui/icons-material/EditOutlined'
import MoreVertIcon from '@mui/icons-material/MoreVert'
import IconButton from '@mui/material/IconButton'
import ListItemIcon from '@mui/material/ListItemIcon'
import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import type { KegiatanAbsensiModel } from '@/core/database'
import { ListCard } from '@/ui/lists'
import { activityIcon, IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import { deleteKegiatan, openKegiatanForm } from './change-schedule'
import { activeDaysSummary, scheduleStatus } from './rules'
import styles from './schedule.module.css'

interface ScheduleRowProps {
  kegiatan: KegiatanAbsensiModel
  now: Date
  showsDays: boolean
  canUpdate: boolean
  canDelete: boolean
}

export function ScheduleRow({ kegiatan, now, showsDays, canUpdate, canDelete }: ScheduleRowProps) {
  const container = useContainer()
  const { namaKegiatan, kategori, jamMulai, jamSelesai, batasTerlambat } = kegiatan
  const status = scheduleStatus(kegiatan, now)
  const isEnded = status === 'SELESAI'
  const tags = tagsOf(kegiatan, showsDays)
  return (
    <ListCard
      lead={<IconTile>{activityIcon(kategori, kegiatan.isShalat)}</IconTile>}
      title={isEnded ? <span className={styles.ended}>{namaKegiatan}</span> : namaKegiatan}
      text={
        <>
          {`${jamMulai} - ${jamSelesai}  •  ${kategori}  •  Tol.\u00A0${batasTerlambat}m`}
          <span className={styles.tags} data-status={status}>
            <span>{status}</span>
            {tags.map(tag => (
              <span key={tag}>{tag}</span>
            ))}
          </span>
        </>
      }
      actions={
        (canUpdate || canDelete) && (
          <RowMenu
            name={namaKegiatan}
            onEdit={canUpdate ? () => openKegiatanForm(container, kegiatan) : undefined}
            onDelete={canDelete ? () => deleteKegiatan(container, kegiatan) : undefined}
          />
        )
      }
      accentColor={isEnded ? 'var(--outline)' : undefined}
      isOutlined={status === 'AKTIF'}
      onOpen={canUpdate ? () => openKegiatanForm(container, kegiatan) : undefined}
    />
  )
}

function tagsOf({ hariAktif, peserta, isShalat, bebasHaid }: KegiatanAbsensiModel, showsDays: boolean) {
  return [
    showsDays && activeDaysSummary(hariAktif),
    peserta === 'PUTRA' && 'Putra',
    peserta === 'PUTRI' && 'Putri',
    isShalat && 'Shalat',
    bebasHaid && 'Bebas Haid',
  ].filter(tag => tag !== false)
}

interface RowMenuProps {
  name: string
  onEdit?: () => void
  onDelete?: () => void
}

function RowMenu({ name, onEdit, onDelete }: RowMenuProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const choose = (action: () => void) => () => {
    setAnchor(null)
    action()
  }
  return (
    <>
      <IconButton
        aria-label={`Menu ${name}`}
        aria-haspopup="menu"
        onClick={event => setAnchor(event.currentTarget)}
      >
        <MoreVertIcon />
      </IconButton>
      <Menu open={anchor !== null} anchorEl={anchor} onClose={() => setAnchor(null)}>
        {onEdit && (
          <MenuItem onClick={choose(onEdit)}>
            <ListItemIcon>
              <EditIcon />
            </ListItemIcon>
            Edit
          </MenuItem>
        )}
        {onDelete && (
          <MenuItem onClick={choose(onDelete)}>
            <ListItemIcon>
              <DeleteIcon color="error" />
            </ListItemIcon>
            Hapus
          </MenuItem>
        )}
      </Menu>
    </>
  )
}
