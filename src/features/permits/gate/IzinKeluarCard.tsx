import WalkIcon from '@mui/icons-material/DirectionsWalk'
import BackIcon from '@mui/icons-material/HowToRegOutlined'
import MoreTimeIcon from '@mui/icons-material/MoreTime'
import Button from '@mui/material/Button'
import { textOr } from '@/core/json'
import { formatWib } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { type RecordStatus, StatusTag, toneColours } from '@/ui/monitoring'
import { IconTile } from '@/ui/pieces'
import type { IzinKeluarGate } from './gate'
import styles from './gate.module.css'
import type { StoredPermit } from './records'
import { isLate, isOut } from './rules'

interface IzinKeluarCardProps {
  permit: StoredPermit
  now: Date
  gate: IzinKeluarGate
}

const formatPermitDateTime = (moment: Date) => formatWib(moment, 'dd MMM yyyy, HH:mm')

function statusOf(permit: StoredPermit, now: Date): RecordStatus {
  if (!isOut(permit)) return { label: 'KEMBALI', tone: 'good' }
  return isLate(permit, now) ? { label: 'TERLAMBAT', tone: 'bad' } : { label: 'DI LUAR', tone: 'notice' }
}

export function IzinKeluarCard({ permit, now, gate }: IzinKeluarCardProps) {
  const { studentName, studentKamar, reason, exitTime, estimatedReturnTime, actualReturnTime } = permit
  const status = statusOf(permit, now)
  const isActive = isOut(permit)
  return (
    <ListCard
      lead={
        <IconTile color={isActive ? toneColours[status.tone] : '#757575'}>
          <WalkIcon />
        </IconTile>
      }
      title={studentName}
      text={`Kamar: ${textOr(studentKamar)} • Keperluan: ${textOr(reason)}`}
      trailing={<StatusTag {...status} />}
      accentColor={isActive ? toneColours[status.tone] : undefined}
      isOutlined={isActive}
    >
      <p className={styles.times}>
        <span>Keluar: {formatPermitDateTime(exitTime)}</span>
        {isActive ? (
          <span data-late={isLate(permit, now)}>
            Est. Kembali: {formatPermitDateTime(estimatedReturnTime)}
          </span>
        ) : (
          <span>Kembali: {formatPermitDateTime(actualReturnTime ?? estimatedReturnTime)}</span>
        )}
      </p>
      {isActive && (
        <div className={styles.actions}>
          <Button
            size="small"
            variant="contained"
            startIcon={<BackIcon />}
            onClick={() => void gate.confirmIzinKeluarReturn(permit)}
          >
            Sudah Kembali
          </Button>
          <Button
            size="small"
            variant="outlined"
            startIcon={<MoreTimeIcon />}
            onClick={() => void gate.extendIzinKeluar(permit)}
          >
            Perpanjang
          </Button>
        </div>
      )}
    </ListCard>
  )
}
