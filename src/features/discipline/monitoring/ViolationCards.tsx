import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CategoryIcon from '@mui/icons-material/CategoryOutlined'
import DoneIcon from '@mui/icons-material/CheckCircleOutlined'
import GavelIcon from '@mui/icons-material/GavelOutlined'
import ImageIcon from '@mui/icons-material/ImageOutlined'
import PendingIcon from '@mui/icons-material/PendingActionsOutlined'
import PersonIcon from '@mui/icons-material/PersonOutlined'
import SanctionIcon from '@mui/icons-material/RuleOutlined'
import type { ReactNode } from 'react'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { factsLine, labelValueRow, StatusTag, subjectLine, toneColours } from '@/ui/monitoring'
import { EvidenceButton, loadEvidencePhoto, showEvidenceViewer } from '@/ui/photos'
import { ColorTag, IconTile } from '@/ui/pieces'
import type { Violation } from './violation'

const categoryColours: Readonly<Record<string, string>> = {
  Berat: toneColours.bad,
  Sedang: toneColours.notice,
}
const MILD = '#1565C0'

/** For staff: shows the student's name. */
export function PelanggaranMonitorCard({ record }: { record: Violation }) {
  const { name, nis, kelas, kamar, ruleName, category, reporterName, buktiFoto } = record
  return (
    <ViolationCard
      record={record}
      lead={
        <IconTile color={toneColours.bad}>
          <GavelIcon />
        </IconTile>
      }
      title={name}
      text={factsLine(`NIS: ${nis}`, kelas && `Kelas ${kelas}`, kamar)}
    >
      {subjectLine(null, ruleName, <ColorTag label={category} color={categoryColours[category] ?? MILD} />)}
      {sanctionRows(record, '')}
      {reporterName !== null && labelValueRow(<PersonIcon />, 'Pelapor', reporterName)}
      {buktiFoto && (
        <EvidenceButton
          icon={<ImageIcon />}
          label="Lihat Bukti Foto"
          show={container => showEvidenceViewer(container, name, buktiFoto)}
        />
      )}
    </ViolationCard>
  )
}

/** For the family, who know the student. */
export function PelanggaranLogCard({ record }: { record: Violation }) {
  const { ruleName, category, reporterName, hasBuktiFoto } = record
  return (
    <ViolationCard record={record} title={ruleName}>
      {labelValueRow(<CategoryIcon />, 'Kategori', category)}
      {sanctionRows(record, '-')}
      {reporterName && labelValueRow(<PersonIcon />, 'Pelapor', reporterName)}
      {hasBuktiFoto && (
        <EvidenceButton
          icon={<ImageIcon />}
          label="Lihat Bukti Foto"
          show={container => loadEvidencePhoto(container, { ...record }, ruleName, 'violation')}
        />
      )}
    </ViolationCard>
  )
}

interface ViolationCardProps {
  record: Violation
  lead?: ReactNode
  title: string
  text?: ReactNode
  children: ReactNode
}

/** A sanction that is still to come stands out. */
const ViolationCard = ({ record: { isDone, points }, ...card }: ViolationCardProps) => (
  <ListCard
    accentColor={toneColours.bad}
    isOutlined={!isDone}
    trailing={<StatusTag label={`-${points} Poin`} tone="bad" />}
    {...card}
  />
)

const sanctionRows = ({ sanctionDesc, isDone, time }: Violation, unknownTime: string) => (
  <>
    {labelValueRow(<SanctionIcon />, 'Sanksi', sanctionDesc)}
    {isDone
      ? labelValueRow(<DoneIcon />, 'Status Sanksi', 'Sudah Dilaksanakan', 'good')
      : labelValueRow(<PendingIcon />, 'Status Sanksi', 'Belum Dilaksanakan', 'notice')}
    {labelValueRow(<CalendarIcon />, 'Waktu', time ? formatWib(time, 'dd MMM yyyy, HH:mm') : unknownTime)}
  </>
)
