import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import LogoutIcon from '@mui/icons-material/Logout'
import ClockIcon from '@mui/icons-material/Schedule'
import { ListCard } from '@/ui/lists'
import { factsLine, labelValueRow, StatusTag, subjectLine, toneColours } from '@/ui/monitoring'
import { overlaysProvider } from '@/ui/overlays'
import { IconTile } from '@/ui/pieces'
import { useNotifier } from '@/ui/state'
import { PermitSheet } from './PermitSheet'
import { type Permit, permitTime } from './permit'
import type { PermitKind } from './permit-kinds'
import { late } from './statuses'

interface PermitCardProps {
  permit: Permit
  kind: PermitKind
}

function useSheet({ permit, kind }: PermitCardProps) {
  const overlays = useNotifier(overlaysProvider)
  return () =>
    void overlays.sheet(close => <PermitSheet permit={permit} kind={kind} close={close} />, {
      label: kind.sheet.title,
      width: 560,
    })
}

/** For staff: names the student. */
export function StaffPermitCard({ permit, kind }: PermitCardProps) {
  const open = useSheet({ permit, kind })
  const { name, nis, kelas, kamar, reason, isMarkedOut, exitTime, estimatedReturnTime } = permit
  const status = kind.statuses.staff(permit, new Date())
  const tone = status === late ? 'bad' : isMarkedOut ? 'notice' : 'good'
  return (
    <ListCard
      lead={<IconTile color={toneColours[tone]}>{kind.icon}</IconTile>}
      title={name || '-'}
      text={factsLine(`NIS: ${nis || '-'}`, kelas && `Kelas ${kelas}`, kamar)}
      trailing={<StatusTag {...status} />}
      onOpen={open}
    >
      {subjectLine(kind.reasonIcon, reason || 'Tanpa Alasan')}
      {labelValueRow(<CalendarIcon />, 'Tanggal Izin', permitTime(exitTime, 'dd MMM yyyy'))}
      {kind.word === 'Keluar' ? (
        labelValueRow(
          <ClockIcon />,
          'Keluar - Estimasi',
          `${permitTime(exitTime, 'HH:mm')} - ${permitTime(estimatedReturnTime, 'HH:mm WIB')}`,
        )
      ) : (
        <>
          {labelValueRow(<LogoutIcon />, 'Waktu Keluar', permitTime(exitTime, 'HH:mm WIB'))}
          {labelValueRow(
            <ClockIcon />,
            'Estimasi Kembali',
            permitTime(estimatedReturnTime, kind.estimatePattern),
          )}
        </>
      )}
    </ListCard>
  )
}

/** For the family, who knows the student's name. */
export function ChildPermitCard({ permit, kind }: PermitCardProps) {
  const open = useSheet({ permit, kind })
  const { reason, petugas, isOut, exitTime, estimatedReturnTime, actualReturnTime } = permit
  return (
    <ListCard
      title={reason || 'Tanpa Alasan'}
      trailing={<StatusTag {...kind.statuses.child(permit, new Date())} />}
      onOpen={open}
    >
      {labelValueRow(<CalendarIcon />, 'Tanggal Izin', permitTime(exitTime, 'dd MMM yyyy'))}
      {labelValueRow(<LogoutIcon />, 'Waktu Keluar', permitTime(exitTime, 'HH:mm WIB'))}
      {labelValueRow(
        <ClockIcon />,
        'Estimasi Kembali',
        permitTime(estimatedReturnTime, kind.estimatePattern),
      )}
      {!isOut &&
        actualReturnTime &&
        labelValueRow(<CheckIcon />, 'Realisasi Kembali', permitTime(actualReturnTime, 'dd MMM yyyy, HH:mm'))}
      {petugas && labelValueRow(kind.guardIcon, 'Petugas', petugas)}
    </ListCard>
  )
}
