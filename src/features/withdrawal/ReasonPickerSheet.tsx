import Button from '@mui/material/Button'
import { useState } from 'react'
import type { Container } from '@/core/state'
import { TextEntry } from '@/ui/entries'
import { type Close, overlaysProvider, SheetTitle } from '@/ui/overlays'
import { ChoiceChip } from '@/ui/pieces'
import styles from './withdrawal.module.css'

interface ReasonQuestion {
  readonly title: string
  readonly subtitle: string
  readonly confirmLabel: string
  readonly presets?: readonly string[]
  readonly isDestructive?: boolean
}

/** Completes with the reason, or with none when the sheet was left. */
export const showReasonPicker = (container: Container, question: ReasonQuestion) =>
  container
    .get(overlaysProvider.notifier)
    .sheet<string>(close => <ReasonPickerSheet {...question} close={close} />, { label: question.title })

function ReasonPickerSheet(props: ReasonQuestion & { close: Close<string> }) {
  const { title, subtitle, confirmLabel, presets = [], isDestructive, close } = props
  const [reason, setReason] = useState('')
  return (
    <>
      <SheetTitle title={title} />
      <form
        className={styles.sheet}
        onSubmit={event => {
          event.preventDefault()
          if (reason.trim()) close(reason.trim())
        }}
      >
        <p className={styles.hint}>{subtitle}</p>
        {presets.length > 0 && (
          <div className={styles.chips}>
            {presets.map(preset => (
              <ChoiceChip
                key={preset}
                label={preset}
                selected={reason === preset}
                onClick={() => setReason(preset)}
              />
            ))}
          </div>
        )}
        <TextEntry
          label={presets.length > 0 ? 'Atau tulis alasan lain' : 'Alasan'}
          value={reason}
          autoComplete="off"
          onChange={setReason}
        />
        <div className={styles.buttons}>
          <Button variant="outlined" onClick={() => close()}>
            Tutup
          </Button>
          <Button
            type="submit"
            variant="contained"
            color={isDestructive ? 'error' : 'primary'}
            disabled={!reason.trim()}
          >
            {confirmLabel}
          </Button>
        </div>
      </form>
    </>
  )
}
