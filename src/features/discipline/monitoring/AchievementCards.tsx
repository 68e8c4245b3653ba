import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import OrganiserIcon from '@mui/icons-material/CorporateFareOutlined'
import TrophyIcon from '@mui/icons-material/EmojiEventsOutlined'
import PhotosIcon from '@mui/icons-material/PhotoLibraryOutlined'
import LevelIcon from '@mui/icons-material/SignalCellularAltOutlined'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { factsLine, labelValueRow, noteLine, StatusTag, subjectLine, toneColours } from '@/ui/monitoring'
import { EvidenceButton, loadEvidencePhoto, showEvidenceViewer } from '@/ui/photos'
import { IconTile } from '@/ui/pieces'
import type { Achievement } from './achievement'

/** For staff: shows the student's name. */
export function PrestasiMonitorCard({ record }: { record: Achievement }) {
  const { name, nis, namaPrestasi, kategoriJuara, buktiFoto } = record
  return (
    <ListCard
      lead={
        <IconTile color={toneColours.notice}>
          <TrophyIcon />
        </IconTile>
      }
      title={name || '-'}
      text={factsLine(`NIS: ${nis || '-'}`)}
      trailing={<StatusTag label={kategoriJuara || 'Juara'} tone="notice" />}
    >
      {subjectLine(null, namaPrestasi || '-')}
      {achievementRows(record)}
      {buktiFoto && (
        <EvidenceButton
          icon={<PhotosIcon />}
          label="Lihat Bukti Sertifikat / Foto"
          show={container => showEvidenceViewer(container, namaPrestasi || '-', buktiFoto)}
        />
      )}
    </ListCard>
  )
}

/** For the family, who know the student. */
export function PrestasiLogCard({ record }: { record: Achievement }) {
  const { namaPrestasi, kategoriJuara, hasBuktiFoto } = record
  const title = namaPrestasi || '-'
  return (
    <ListCard title={title} trailing={<StatusTag label={kategoriJuara || 'Prestasi'} tone="notice" />}>
      {achievementRows(record)}
      {hasBuktiFoto && (
        <EvidenceButton
          icon={<PhotosIcon />}
          label="Lihat Bukti Foto"
          show={container => loadEvidencePhoto(container, { ...record }, title, 'prestasi')}
        />
      )}
    </ListCard>
  )
}

const achievementRows = ({ tingkat, penyelenggara, date, deskripsi }: Achievement) => (
  <>
    {labelValueRow(<LevelIcon />, 'Tingkat', tingkat || '-')}
    {labelValueRow(<OrganiserIcon />, 'Penyelenggara', penyelenggara || '-')}
    {labelValueRow(<CalendarIcon />, 'Tanggal', date ? formatWib(date, 'dd MMM yyyy') : '-')}
    {deskripsi && noteLine('Deskripsi', deskripsi)}
  </>
)
