import Button from '@mui/material/Button'
import DialogActions from '@mui/material/DialogActions'
import DialogContent from '@mui/material/DialogContent'
import DialogTitle from '@mui/material/DialogTitle'
import type { ReactNode } from 'react'
import type { Container } from '@/core/state'
import { overlaysProvider } from './overlays'

export interface Question {
  title: string
  text: ReactNode
  confirm: string
  /** Left out for a notice that only wants to be read. */
  cancel?: string
  danger?: boolean
  dismissible?: boolean
}

/** Asks one question; true only when it was confirmed. */
export async function confirm(container: Container, question: Question): Promise<boolean> {
  const answer = await container.get(overlaysProvider.notifier).dialog<boolean>(
    close => (
      <>
        <DialogTitle>{question.title}</DialogTitle>
        <DialogContent>{question.text}</DialogContent>
        <DialogActions>
          {question.cancel && <Button onClick={() => close(false)}>{question.cancel}</Button>}
          <Button
            variant="contained"
            color={question.danger ? 'error' : 'primary'}
            onClick={() => close(true)}
          >
            {question.confirm}
          </Button>
        </DialogActions>
      </>
    ),
    { dismissible: question.dismissible ?? true },
  )
  return answer === true
}
