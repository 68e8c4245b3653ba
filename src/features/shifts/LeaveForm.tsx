import LeaveIcon from '@mui/icons-material/EventBusyOutlined'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { NoteEntry } from '@/ui/entries'
import { showRefusal } from '@/ui/feedback'
import { FormCard } from '@/ui/pieces'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { ChoiceField } from './ChoiceField'
import { isBusy, shiftSwapRepositoryProvider } from './shift-swaps'
import { scheduleLabel } from './swap-rules'

export function LeaveForm() {
  const container = useContainer()
  const state = useWatch(shiftSwapRepositoryProvider)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  const [scheduleId, setScheduleId] = useState('')
  const [reason, setReason] = useState('')

  const choices = (state.upcomingSchedules ?? []).map(each => ({
    value: each.id,
    label: scheduleLabel(each),
  }))
  const chosen = choices.find(({ value }) => value === scheduleId)

  const submitLeaveForm = async () => {
    if (!chosen || !reason.trim()) {
      showRefusal(container, 'Pilih jadwal dan isi alasan izin.')
    } else if (await repository.createLeaveRequest(scheduleId, reason.trim())) {
      setScheduleId('')
      setReason('')
    }
  }
  return (
    <FormCard icon={<LeaveIcon />} title="Form Pengajuan Izin" text="Ajukan absen tidak masuk shift piket">
      <ChoiceField
        label="Pilih Jadwal Shift *"
        hint="Pilih Jadwal Shift..."
        chosen={chosen}
        choices={() => choices}
        onChoose={setScheduleId}
      />
      <NoteEntry
        label="Alasan Tidak Masuk *"
        placeholder="Contoh: Sakit demam, ada surat dokter..."
        value={reason}
        onChange={setReason}
      />
      <Button variant="contained" fullWidth loading={isBusy(state)} onClick={submitLeaveForm}>
        AJUKAN IZIN ABSEN
      </Button>
    </FormCard>
  )
}
