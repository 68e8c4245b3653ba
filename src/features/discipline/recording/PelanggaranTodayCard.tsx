import ClockIcon from '@mui/icons-material/AccessTimeOutlined'
import SanctionIcon from '@mui/icons-material/RuleOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberOutlined'
import type { PelanggaranModel } from '@/core/database'
import { photosIn } from '@/core/portal'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { labelValueRow, StatusTag, subjectLine, toneColours } from '@/ui/monitoring'
import { showEvidenceViewer } from '@/ui/photos'
import { ColorTag, IconTile } from '@/ui/pieces'
import { useContainer } from '@/ui/state'
import styles from './recording.module.css'

export function PelanggaranTodayCard({ record }: { record: PelanggaranModel }) {
  const { studentName, studentKamar, ruleName, points, sanctionDesc, timestamp, synced, buktiFoto } = record
  return (
    <ListCard
      accentColor={toneColours.bad}
      lead={
        buktiFoto ? (
          <EvidenceThumbnail name={studentName} photos={buktiFoto} />
        ) : (
          <IconTile>
            <WarningIcon />
          </IconTile>
        )
      }
      title={studentName}
      text={`Kamar: ${studentKamar}`}
      trailing={<StatusTag label={`-${points} Poin`} tone="bad" />}
    >
      {subjectLine(null, ruleName)}
      {sanctionDesc && labelValueRow(<SanctionIcon />, 'Sanksi', sanctionDesc)}
      <p className={styles.time}>
        <ClockIcon />
        Pukul {formatWib(timestamp, 'HH:mm')}
      </p>
      {!synced && <ColorTag label="⏳ Belum Sync" color={toneColours.notice} />}
    </ListCard>
  )
}

function EvidenceThumbnail({ name, photos }: { name: string; photos: string }) {
  const container = useContainer()
  return (
    <button
      type="button"
      className={styles.thumbnail}
      aria-label={`Lihat bukti foto ${name}`}
      onClick={() => showEvidenceViewer(container, name, photos)}
    >
      <img src={photosIn(photos)[0]} alt="" />
    </button>
  )
}
