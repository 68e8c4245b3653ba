import CancelIcon from '@mui/icons-material/CancelOutlined'
import InfoIcon from '@mui/icons-material/InfoOutlined'
import SwapIcon from '@mui/icons-material/SwapHoriz'
import Button from '@mui/material/Button'
import { useEffect } from 'react'
import { formatLongDateId } from '@/core/time'
import { ListCard } from '@/ui/lists'
import { focusPage } from '@/ui/pages'
import { InfoNote } from '@/ui/pieces'
import { useNotifier, usePart, useWatch } from '@/ui/state'
import { RequestFacts } from './RequestFacts'
import { Requests, RequestsPage } from './RequestsPage'
import type { SwapRequest, SwapSide } from './records'
import { SwapForm } from './SwapForm'
import { isBusy, type SwapAnswer, shiftSwapRepositoryProvider } from './shift-swaps'
import styles from './shifts.module.css'
import { requestCard } from './status'

export function SwapTab() {
  const { incomingRequests, outgoingRequests } = useWatch(shiftSwapRepositoryProvider)
  return (
    <RequestsPage>
      <InfoNote icon={<InfoIcon />}>
        Pertukaran shift dilakukan antar satpam secara mandiri. Jadwal diperbarui otomatis setelah rekan Anda
        menyetujui.
      </InfoNote>
      <SwapForm />
      <Requests
        title="Permintaan Masuk"
        requests={incomingRequests}
        empty="Tidak ada permintaan tukar shift masuk."
        card={request => <SwapCard key={request.id} request={request} isIncoming />}
      />
      <Requests
        title="Riwayat Pengajuan Anda"
        requests={outgoingRequests}
        empty="Belum ada pengajuan tukar shift dari Anda."
        card={request => <SwapCard key={request.id} request={request} />}
      />
    </RequestsPage>
  )
}

function SwapCard({ request, isIncoming = false }: { request: SwapRequest; isIncoming?: boolean }) {
  const { status, requesting, target, reason, createdAt } = request
  const title = isIncoming ? `Dari: ${requesting.userName}` : `Penerima: ${target.userName}`
  return (
    <ListCard {...requestCard(status)} title={title}>
      <div className={styles.exchange}>
        <Side title={isIncoming ? 'Shift Rekan' : 'Shift Anda'} shift={requesting} />
        <SwapIcon aria-label="ditukar dengan" />
        <Side title={isIncoming ? 'Shift Anda' : 'Shift Rekan'} shift={target} />
      </div>
      <RequestFacts reason={reason} sent="Diajukan:" createdAt={createdAt} />
      {status === 'PENDING_TARGET' && <SwapActions id={request.id} isIncoming={isIncoming} />}
    </ListCard>
  )
}

function Side({ title, shift }: { title: string; shift: SwapSide }) {
  return (
    <p>
      <small>{title}</small>
      <b>{shift.shiftName}</b>
      <span>{formatLongDateId(shift.date)}</span>
      <span>
        {shift.startTime} - {shift.endTime}
      </span>
    </p>
  )
}

function SwapActions({ id, isIncoming }: { id: string; isIncoming: boolean }) {
  const disabled = usePart(shiftSwapRepositoryProvider, isBusy)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  // The buttons of an answered request disappear, and the focus would be lost with them.
  useEffect(() => focusPage, [])
  const changeSwapStatus = (status: SwapAnswer) => () => void repository.updateSwapStatus(id, status)
  return (
    <div className={styles.actions}>
      {isIncoming ? (
        <>
          <Button
            variant="outlined"
            color="error"
            size="small"
            disabled={disabled}
            onClick={changeSwapStatus('REJECTED')}
          >
            Tolak
          </Button>
          <Button variant="contained" size="small" disabled={disabled} onClick={changeSwapStatus('APPROVED')}>
            Setujui
          </Button>
        </>
      ) : (
        <Button
          variant="outlined"
          color="error"
          size="small"
          startIcon={<CancelIcon />}
          disabled={disabled}
          onClick={changeSwapStatus('CANCELLED')}
        >
          Batalkan Pengajuan
        </Button>
      )}
    </div>
  )
}
