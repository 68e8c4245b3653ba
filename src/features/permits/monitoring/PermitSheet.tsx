import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined'
import CheckIcon from '@mui/icons-material/CheckCircleOutlined'
import LogoutIcon from '@mui/icons-material/Logout'
import ClockIcon from '@mui/icons-material/Schedule'
import { labelValueRow, RecordSheet, studentRows } from '@/ui/monitoring'
import { type Permit, permitTime } from './permit'
import type { PermitKind } from './permit-kinds'

interface PermitSheetProps {
  permit: Permit
  kind: PermitKind
  close: () => void
}

export function PermitSheet({ permit, kind: { statuses, sheet, reasonIcon }, close }: PermitSheetProps) {
  const { reason, petugas, isOut } = permit
  const { exitTime, estimatedReturnTime, actualReturnTime } = permit
  const wholeTime = 'dd MMM yyyy, HH:mm WIB'
  return (
    <RecordSheet title={sheet.title} status={statuses.sheet(permit, new Date())} close={close}>
      {studentRows(permit)}
      {labelValueRow(reasonIcon, sheet.reason, reason || 'Tanpa Alasan')}
      {labelValueRow(<CalendarIcon />, 'Tanggal Izin', permitTime(exitTime, 'dd MMMM yyyy'))}
      {labelValueRow(<LogoutIcon />, 'Waktu Keluar', permitTime(exitTime, 'HH:mm WIB'))}
      {labelValueRow(<ClockIcon />, 'Estimasi Kembali', permitTime(estimatedReturnTime, wholeTime))}
      {!isOut &&
        actualReturnTime &&
        labelValueRow(<CheckIcon />, 'Realisasi Kembali', permitTime(actualReturnTime, wholeTime))}
      {petugas && labelValueRow(sheet.guardIcon, sheet.guard, petugas)}
    </RecordSheet>
  )
}
