import LockClockIcon from '@mui/icons-material/LockClockOutlined'
import SwapIcon from '@mui/icons-material/SwapHoriz'
import Button from '@mui/material/Button'
import { useState } from 'react'
import { NoteEntry, ProblemBox } from '@/ui/entries'
import { showRefusal } from '@/ui/feedback'
import { FormCard, tintOf } from '@/ui/pieces'
import { useContainer, useNotifier, useWatch } from '@/ui/state'
import { ChoiceField } from './ChoiceField'
import type { SwapOption, UpcomingSchedule } from './records'
import { isBusy, shiftSwapRepositoryProvider } from './shift-swaps'
import styles from './shifts.module.css'
import { checkSwapConflict, scheduleLabel, swapRefusal } from './swap-rules'

const PENDING = '#B45309'
const REFUSED = 'var(--error)'
const nothing = { scheduleId: '', partnerId: '', partnerScheduleId: '', reason: '' }

export function SwapForm() {
  const container = useContainer()
  const state = useWatch(shiftSwapRepositoryProvider)
  const repository = useNotifier(shiftSwapRepositoryProvider)
  const [form, setForm] = useState(nothing)
  const change = (part: Partial<typeof nothing>) => setForm(before => ({ ...before, ...part }))

  const lists = { upcomingSchedules: state.upcomingSchedules ?? [], swapOptions: state.swapOptions ?? [] }
  const { upcomingSchedules, swapOptions } = lists
  const own = upcomingSchedules.find(({ id }) => id === form.scheduleId)
  const partners = new Map(swapOptions.map(({ userId, userName }) => [userId, userName]))
  const offered = swapOptions.filter(({ userId }) => userId === form.partnerId)
  const option = offered.find(({ scheduleId }) => scheduleId === form.partnerScheduleId)
  const conflict = option && checkSwapConflict(option, own, lists)
  const refusal = swapRefusal({ own, option, reason: form.reason }, lists)

  const ownChoice = (schedule: UpcomingSchedule) => ({
    value: schedule.id,
    label: scheduleLabel(schedule) + (schedule.isPending ? ' [SEDANG DIAJUKAN]' : ''),
    color: schedule.isPending ? PENDING : undefined,
  })
  const partnerChoice = (userId: string) => ({ value: userId, label: partners.get(userId) ?? '' })
  const optionChoice = (each: SwapOption) => {
    const found = checkSwapConflict(each, own, lists)
    return {
      value: each.scheduleId,
      label: found ? `${scheduleLabel(each)} ${found.tag}` : scheduleLabel(each),
      color: found ? (found.isPending ? PENDING : REFUSED) : undefined,
    }
  }

  const submitSwapForm = async () => {
    if (refusal) showRefusal(container, refusal)
    else if (own && option && (await repository.createSwapRequest(form.reason.trim(), own, option))) {
      setForm(nothing)
    }
  }
  return (
    <FormCard icon={<SwapIcon />} title="Ajukan Tukar Shift" text="Pilih jadwal dan rekan satpam tujuan">
      <ChoiceField
        label="Jadwal Anda yang Ingin Ditukar *"
        hint="Pilih Jadwal Anda..."
        chosen={own && ownChoice(own)}
        choices={() => upcomingSchedules.map(ownChoice)}
        accent={own?.isPending ? PENDING : undefined}
        onChoose={scheduleId => change({ scheduleId })}
      />
      {own?.isPending && (
        <p className={styles.locked} style={tintOf(PENDING)}>
          <LockClockIcon />
          Jadwal Anda ini sedang dalam proses pengajuan tukar shift lain.
        </p>
      )}
      <ChoiceField
        label="Rekan Satpam Penerima *"
        hint="Pilih Rekan Satpam..."
        chosen={partners.has(form.partnerId) ? partnerChoice(form.partnerId) : undefined}
        choices={() => [...partners.keys()].map(partnerChoice)}
        onChoose={partnerId => change({ partnerId, partnerScheduleId: '' })}
      />
      <ChoiceField
        label="Jadwal Shift Rekan yang Anda Inginkan *"
        hint={partners.has(form.partnerId) ? 'Pilih Jadwal Rekan...' : 'Pilih satpam dulu...'}
        chosen={option && optionChoice(option)}
        choices={() => offered.map(optionChoice)}
        disabled={!partners.has(form.partnerId)}
        accent={conflict ? REFUSED : undefined}
        onChoose={partnerScheduleId => change({ partnerScheduleId })}
      />
      {conflict && <ProblemBox text={conflict.message} />}
      <NoteEntry
        label="Alasan Pertukaran *"
        placeholder="Contoh: Ada keperluan keluarga mendesak..."
        value={form.reason}
        onChange={reason => change({ reason })}
      />
      <Button
        variant="contained"
        fullWidth
        // Grey, but not disabled: a tap tells what is missing.
        color={refusal ? 'inherit' : 'primary'}
        loading={isBusy(state)}
        onClick={submitSwapForm}
      >
        AJUKAN TUKAR SHIFT
      </Button>
    </FormCard>
  )
}
