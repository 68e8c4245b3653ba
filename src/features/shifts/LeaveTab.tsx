import CancelIcon from '@mui/icons-material/CancelOutlined'
import WarningIcon from '@mui/icons-material/WarningAmberRounded'
import Button from '@mui/material/Button'
import { formatLongDateId, formatYmd } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { confirm } from '@/ui/overlays'
import { useContainer, useNotifier, usePart } from '@/ui/state'
import { LeaveForm } from './LeaveForm'
import { RequestFacts } from './RequestFacts'
import { Requests, RequestsPage } from './RequestsPage'
import type { ShiftLeaveRequest } from './records'
import { isBusy, shiftSwapRepositoryProvider } from './shift-swaps'
import { requestCard } from './status'

export function LeaveTab() {
  const leaveRequests = usePart(shiftSwapRepositoryProvider, state => state.leaveRequests)
  return (
    <RequestsPage>
      <LeaveForm />
      <Requests
        title="Riwayat Pengajuan Izin"
        requests={leaveRequests}
        empty="Belum ada riwayat pengajuan izin."
        card={request => <LeaveCard key={request.id} request={request} />}
      />
    </RequestsPage>
  )
}

function LeaveCard({ request }: { request: ShiftLeaveRequest }) {
  const { id, date, shiftName, startTime, endTime, status, reason, createdAt } = request
  const container = useContainer()
  const repository = useNotifier(shiftSwapRepositoryProvider)
  const disabled = usePart(shiftSwapRepositoryProvider, isBusy)
  const day = formatLongDateId(date)
  const confirmCancelLeave = async () => {
    const isSure = await confirm(container, {
      icon: <WarningIcon />,
      title: 'Batalkan Pengajuan',
      text: `Apakah Anda yakin ingin membatalkan pengajuan izin untuk shift ${shiftName} pada ${day}?`,
      confirm: 'Ya, Batalkan',
      cancel: 'Kembali',
      danger: true,
    })
    if (isSure) await repository.cancelLeaveRequest(id)
  }
  return (
    <ListCard {...requestCard(status)} title={day} text={`${shiftName} (${startTime} - ${endTime})`}>
      <RequestFacts reason={reason} sent="Diajukan pada:" createdAt={createdAt} />
      {status === 'PENDING' && date >= formatYmd() && (
        <Button
          variant="outlined"
          color="error"
          size="small"
          fullWidth
          startIcon={<CancelIcon />}
          disabled={disabled}
          onClick={confirmCancelLeave}
        >
          Batalkan Pengajuan
        </Button>
      )}
    </ListCard>
  )
}
