import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { type SubmitEvent, useState } from 'react'
import { PasswordEntry } from '@/ui/entries'
import type { Close } from '@/ui/overlays'
import { ChoiceChip } from '@/ui/pieces'
import type { PrayerSession } from '../rules'
import { groupLabel, startLabel } from './labels'
import styles from './prayer.module.css'

interface PrayerSessionDialogProps {
  /** As they were when the dialog was opened: a change meanwhile must not turn a start into a cancellation. */
  groups: PrayerSession['startTimeByGroup']
  /** Gives the reason when the school has refused. */
  send: (cancel: boolean, group: string, password: string) => Promise<string | null>
  close: Close<never>
}

export function PrayerSessionDialog({ groups, send, close }: PrayerSessionDialogProps) {
  const names = [...groups.keys()]
  const [selectedGroup, setSelectedGroup] = useState(
    () => names.find(group => !groups.get(group)) ?? names[0] ?? '',
  )
  const [password, setPassword] = useState('')
  const [errorText, setErrorText] = useState<string | null>(null)
  const [isBusy, setBusy] = useState(false)
  const start = groups.get(selectedGroup)

  async function confirmPrayerSessionAction(event: SubmitEvent) {
    event.preventDefault()
    if (isBusy || !password) return
    setBusy(true)
    const error = await send(!!start, selectedGroup, password)
    if (error === null) {
      close()
      return
    }
    setErrorText(error)
    setBusy(false)
  }

  const choose = (group: string) => {
    setSelectedGroup(group)
    setErrorText(null)
  }
  return (
    <form noValidate onSubmit={confirmPrayerSessionAction}>
      <DialogTitle>
        {start ? 'Batalkan' : 'Mulai'} shalat {groupLabel(selectedGroup).toLowerCase()}
      </DialogTitle>
      <DialogContent className={styles.dialog}>
        {names.length > 1 && (
          <div className={styles.choices}>
            {names.map(group => (
              <ChoiceChip
                key={group}
                label={groupLabel(group)}
                selected={group === selectedGroup}
                disabled={isBusy}
                onClick={() => choose(group)}
              />
            ))}
          </div>
        )}
        {start && <p>Dimulai {startLabel(start)}. Bila dibatalkan, yang tercatat Terlambat kembali Hadir.</p>}
        <PasswordEntry
          label="Password akun Anda"
          autoComplete="current-password"
          autoFocus
          value={password}
          onChange={setPassword}
          disabled={isBusy}
          problem={errorText}
        />
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>Tutup</Button>
        <Button variant="contained" type="submit" disabled={isBusy}>
          Ya, lanjutkan
        </Button>
      </DialogActions>
    </form>
  )
}
