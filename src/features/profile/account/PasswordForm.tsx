import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import { type ReactNode, type SubmitEvent, useState } from 'react'
import { ProblemBox } from '@/ui/entries'
import styles from './account.module.css'

interface PasswordFormProps {
  title: string
  action: string
  /** Completes with the reason why it failed, or with null. */
  submit: (typed: (name: string) => string) => Promise<string | null>
  cancel: () => void
  children: (isBusy: boolean) => ReactNode
}

/** A dialog that asks for passwords and stays open until the school has accepted them. */
export function PasswordForm({ title, action, submit, cancel, children }: PasswordFormProps) {
  const [isBusy, setBusy] = useState(false)
  const [problem, setProblem] = useState<string | null>(null)

  const send = async (event: SubmitEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (isBusy) return
    const typed = new FormData(event.currentTarget)
    setBusy(true)
    setProblem(null)
    setProblem(await submit(name => String(typed.get(name) ?? '')))
    setBusy(false)
  }

  return (
    <form className={styles.form} noValidate onSubmit={send}>
      <DialogTitle>{title}</DialogTitle>
      <DialogContent className={styles.fields}>
        {problem && <ProblemBox text={problem} />}
        {children(isBusy)}
      </DialogContent>
      <DialogActions>
        <Button disabled={isBusy} onClick={cancel}>
          Batal
        </Button>
        <Button type="submit" variant="contained" loading={isBusy}>
          {action}
        </Button>
      </DialogActions>
    </form>
  )
}
